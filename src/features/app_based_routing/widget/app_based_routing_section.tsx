import AppsIcon from "@mui/icons-material/AppsRounded";
import ChecklistIcon from "@mui/icons-material/ChecklistRounded";
import Box from "@mui/material/Box";
import Chip from "@mui/material/Chip";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { AppProxyMode, appProxyModes } from "../../../core/model/app_proxy_mode.ts";
import { useRouter } from "../../../core/router/go_router_notifer.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { Section } from "../../../core/widget/lists/section.tsx";
import { SettingRow } from "../../../core/widget/lists/setting_row.tsx";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { appBasedRoutingProvider, publishedLists } from "../notifier/app_based_routing.ts";
import { AppIcon } from "./app_icon.tsx";
import { AutoSelectionRow } from "./auto_selection_row.tsx";

/** Which apps go through the VPN. */
export function AppBasedRoutingSection() {
  const mode = useWatch(ConfigOptions.perAppProxyModeInUse);
  const hasLists = useWatch(ConfigOptions.region) !== "other";
  return (
    <Section>
      <AppBasedRoutingSwitch />
      {mode && (
        <>
          <ModeChoice selected={mode} />
          <ChosenApps mode={mode} />
          {hasLists && <AutoSelectionRow />}
        </>
      )}
    </Section>
  );
}

export function AppBasedRoutingSwitch() {
  const { inbound, routing: texts } = useTranslations().pages.settings;
  const routing = useWatch(appBasedRoutingProvider.notifier);
  const isSuspended = useWatch(ConfigOptions.nothingGetsOut);
  return (
    <SettingRow
      kind="switch"
      icon={<AppsIcon />}
      title={texts.appBasedRouting.title}
      subtitle={isSuspended && inbound.excludedRanges.offByKillSwitch}
      checked={useWatch(ConfigOptions.perAppProxyModeInUse) !== null}
      onChange={(isOn) => routing.setEnabled(isOn)}
      disabled={isSuspended}
    />
  );
}

function ModeChoice({ selected }: { selected: AppProxyMode }) {
  const t = useTranslations();
  const routing = useWatch(appBasedRoutingProvider.notifier);
  return (
    <Box
      role="radiogroup"
      aria-label={t.pages.settings.routing.appBasedRouting.title}
      sx={{ display: "flex", flexWrap: "wrap", gap: 1, pl: 7, pr: 2, py: 1.5 }}
    >
      {appProxyModes.map((mode) => (
        <Chip
          key={mode}
          role="radio"
          aria-checked={mode === selected}
          variant={mode === selected ? "filled" : "outlined"}
          label={AppProxyMode.present(mode, t)}
          onClick={() => routing.changeMode(mode)}
        />
      ))}
    </Box>
  );
}

const mostIcons = 4;

function ChosenApps({ mode }: { mode: AppProxyMode }) {
  const { inbound, routing } = useTranslations().pages.settings;
  const { apps, chooseApps, moreApps } = routing.appBasedRouting;
  const router = useRouter();
  const packages = useWatch(publishedLists[mode]);
  const more = packages.length - mostIcons;
  const isAll = mode === "include" && packages.length === 0;
  return (
    <SettingRow
      kind="link"
      icon={<ChecklistIcon />}
      title={chooseApps}
      subtitle={
        <>
          {isAll ? inbound.excludedRanges.none : `${packages.length} ${apps({ n: packages.length })}`}
          <Box sx={{ display: "flex", flexWrap: "wrap", alignItems: "center", gap: 1, pt: 0.5 }}>
            {packages.slice(0, mostIcons).map((packageName) => (
              <AppIcon key={packageName} packageName={packageName} size={24} />
            ))}
            {more > 0 && moreApps({ n: more })}
          </Box>
        </>
      }
      onClick={() => router.go("appList")}
    />
  );
}
