import MoreVertIcon from "@mui/icons-material/MoreVertRounded";
import OutsideIcon from "@mui/icons-material/RemoveModeratorRounded";
import Box from "@mui/material/Box";
import IconButton from "@mui/material/IconButton";
import Tooltip from "@mui/material/Tooltip";
import { useCallback, useMemo, useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import type { AppPackageInfo } from "../../../core/platform/device.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { AdaptiveMenu } from "../../../core/widget/sheets/adaptive_menu.tsx";
import { installedAppsProvider } from "../../app_based_routing/data/installed_apps.ts";
import { publishedLists } from "../../app_based_routing/notifier/app_based_routing.ts";
import { AppTile } from "../../app_based_routing/widget/app_tile.tsx";
import { AppsPage } from "../../app_based_routing/widget/apps_page.tsx";
import { useAppFilter } from "../../app_based_routing/widget/use_app_filter.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { RuleEnum } from "../model/rule_enum.ts";
import { genericListNotifierProvider } from "../notifier/generic_list_notifier.ts";
import { type OrderId, parseOrderId, ruleNotifierProvider } from "../notifier/rule_notifier.ts";

/** The apps that a rule is about. */
export default function PackageNamesPage({ orderId: text }: { orderId: string }) {
  const orderId = parseOrderId(text);
  const isLoaded = useWatch(ruleNotifierProvider(orderId), ({ value }) => !!value);
  return isLoaded && <RuleApps orderId={orderId} />;
}

function RuleApps({ orderId }: { orderId: OrderId }) {
  const t = useTranslations();
  const { clearAllSelections } = t.pages.settings.routing.appBasedRouting.options;
  const provider = genericListNotifierProvider({ orderId, ruleEnum: "packageName" });
  const chosen = useWatch(provider);
  const notifier = useWatch(provider.notifier);
  const installed = useWatch(installedAppsProvider, ({ value }) => value);
  const isOutside = useIsOutsideVpn();
  const [chosenAtFirst] = useState(chosen); // a tap leaves its row where it is
  const apps = useMemo(() => chosenFirst(installed ?? [], chosenAtFirst), [installed, chosenAtFirst]);
  const filter = useAppFilter(apps);
  const toggle = useCallback((packageName: string) => notifier.toggle(packageName), [notifier]);
  return (
    <AppsPage
      title={RuleEnum.present("packageName", t)}
      filter={filter}
      apps={installed && filter.shown}
      menu={
        <AdaptiveMenu
          items={[{ title: clearAllSelections, disabled: chosen.length === 0, onTap: () => notifier.reset() }]}
          builder={(toggleMenu) => (
            <IconButton edge="end" onClick={toggleMenu} aria-label={t.common.showMore}>
              <MoreVertIcon />
            </IconButton>
          )}
        />
      }
    >
      {(app) => {
        const { packageName, name } = app;
        const isChosen = chosen.includes(packageName);
        const isInstalled = installed?.includes(app);
        const note = !isInstalled
          ? notes.notInstalled
          : isOutside(packageName) && (isChosen ? notes.cantApply : notes.outside);
        return (
          <AppTile
            packageName={packageName}
            name={name}
            {...note}
            checked={isChosen}
            isFirst={app === filter.shown[0]}
            isLast={app === filter.shown.at(-1)}
            onTap={toggle}
          />
        );
      }}
    </AppsPage>
  );
}

/** What an app has in place of its package name or after its own. */
const notes = {
  notInstalled: { detail: <Note text="notInstalled" /> },
  outside: { mark: <OutsideMark color="onSurfaceVariant" /> },
  cantApply: { mark: <OutsideMark color="error.main" />, detail: <Note text="ruleWontApply" color="error.main" /> },
};

function Note({ text, color }: { text: "notInstalled" | "ruleWontApply"; color?: string }) {
  return (
    <Box component="span" sx={{ color }}>
      {useTranslations().pages.settings.routing.appBasedRouting[text]}
    </Box>
  );
}

function OutsideMark({ color }: { color: string }) {
  return (
    <Tooltip title={useTranslations().pages.settings.routing.appBasedRouting.outsideVpn}>
      <OutsideIcon sx={{ ml: 0.5, fontSize: 16, color }} />
    </Tooltip>
  );
}

/** Those that aren't installed come before all others. */
function chosenFirst(installed: readonly AppPackageInfo[], chosen: readonly string[]): readonly AppPackageInfo[] {
  const known = new Set(installed.map(({ packageName }) => packageName));
  const missing = [...new Set(chosen)].filter((packageName) => !known.has(packageName));
  const isChosen = ({ packageName }: AppPackageInfo) => chosen.includes(packageName);
  return [
    ...missing.map((packageName) => ({ packageName, name: packageName, isSystem: false })),
    ...installed.filter(isChosen),
    ...installed.filter((app) => !isChosen(app)),
  ];
}

/** A rule can't reach what never enters the VPN. */
function useIsOutsideVpn() {
  const mode = useWatch(ConfigOptions.perAppProxyModeInUse);
  const listed = useWatch(publishedLists[mode ?? "exclude"]);
  return (packageName: string) => {
    const isListed = listed.includes(packageName);
    return mode === "include" ? listed.length > 0 && !isListed : mode === "exclude" && isListed;
  };
}
