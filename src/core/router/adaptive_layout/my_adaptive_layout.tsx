import DescriptionIcon from "@mui/icons-material/DescriptionRounded";
import InfoIcon from "@mui/icons-material/InfoRounded";
import PowerIcon from "@mui/icons-material/PowerSettingsNewRounded";
import SettingsIcon from "@mui/icons-material/SettingsRounded";
import ViewListIcon from "@mui/icons-material/ViewListRounded";
import type { ReactNode } from "react";
import { useTranslations } from "../../localization/use_translations.ts";
import { AppNavigation } from "./app_navigation.tsx";
import { branchesOf, branchesScope } from "./branches.ts";
import { useBreakpoint } from "./breakpoint.ts";

/** The part of the router that the layout uses. An index refers to the order of `branchesOf`. */
interface NavigationShell {
  readonly currentIndex: number;
  /** Shows the branch as it was left, or its first page. */
  goBranch(index: number, options: { toInitialLocation: boolean }): void;
}

interface Props {
  shell: NavigationShell;
  isMobile: boolean;
  showProfiles: boolean;
  /** The traffic figures, which are shown at the bottom of a wide navigation rail. */
  sideBarStats?: ReactNode;
  /** The current page. */
  children: ReactNode;
}

const icons = {
  home: <PowerIcon />,
  profiles: <ViewListIcon />,
  settings: <SettingsIcon />,
  logs: <DescriptionIcon />,
  about: <InfoIcon />,
};

/** The shell: it puts the navigation that fits the window around the current page. */
export function MyAdaptiveLayout({ shell, isMobile, showProfiles, sideBarStats, children }: Props) {
  const t = useTranslations();
  const breakpoint = useBreakpoint();
  const branches = branchesOf(isMobile, showProfiles);
  // For a moment after the window is resized, the index may still refer to a branch of the previous layout.
  const index = shell.currentIndex < branches.length ? shell.currentIndex : 0;
  const current = branches[index] ?? "home";

  return (
    <AppNavigation
      layout={isMobile ? "mobile" : breakpoint === "desktop" ? "desktop" : "tablet"}
      destinations={branches.map((name) => ({ label: t.pages[name].title, icon: icons[name] }))}
      current={index}
      onSelect={(next) => shell.goBranch(next, { toInitialLocation: next === index })}
      pageScope={branchesScope[current]}
      footer={sideBarStats}
    >
      {children}
    </AppNavigation>
  );
}
