import ClearAllIcon from "@mui/icons-material/ClearAllRounded";
import OutsideIcon from "@mui/icons-material/RemoveModeratorRounded";
import Box from "@mui/material/Box";
import IconButton from "@mui/material/IconButton";
import Tooltip from "@mui/material/Tooltip";
import { useMemo, useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import type { AppPackageInfo } from "../../../core/platform/device.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { installedAppsProvider } from "../../app_based_routing/data/installed_apps.ts";
import { publishedLists } from "../../app_based_routing/notifier/app_based_routing.ts";
import { AppTile } from "../../app_based_routing/widget/app_tile.tsx";
import { AppsPage } from "../../app_based_routing/widget/apps_page.tsx";
import { useAppFilter } from "../../app_based_routing/widget/use_app_filter.ts";
import { RuleEnum } from "../model/rule_enum.ts";
import { parseOrderId, ruleNotifierProvider } from "../notifier/rule_notifier.ts";

/** The apps that a rule is about. */
export default function PackageNamesPage({ orderId }: { orderId: string }) {
  const provider = ruleNotifierProvider(parseOrderId(orderId));
  const packageNames = useWatch(provider, ({ value }) => value?.packageNames);
  const notifier = useWatch(provider.notifier);
  if (!packageNames) return null;
  return <RuleApps chosen={packageNames} onChange={(names) => notifier.update("packageNames", names)} />;
}

function RuleApps({ chosen, onChange }: { chosen: string[]; onChange: (packageNames: string[]) => void }) {
  const t = useTranslations();
  const { notInstalled, options, outsideVpn, ruleWontApply } = t.pages.settings.routing.appBasedRouting;
  const installed = useWatch(installedAppsProvider, ({ value }) => value);
  const isOutside = useIsOutsideVpn();
  const [chosenAtFirst] = useState(chosen); // a tap leaves its row where it is
  const apps = useMemo(() => chosenFirst(installed ?? [], chosenAtFirst), [installed, chosenAtFirst]);
  const filter = useAppFilter(apps);
  return (
    <AppsPage
      title={RuleEnum.present("packageName", t)}
      filter={filter}
      apps={installed && filter.shown}
      menu={
        <Tooltip title={options.clearAllSelections}>
          <span>
            <IconButton
              edge="end"
              disabled={chosen.length === 0}
              onClick={() => onChange([])}
              aria-label={options.clearAllSelections}
            >
              <ClearAllIcon />
            </IconButton>
          </span>
        </Tooltip>
      }
    >
      {(app) => {
        const { packageName, name } = app;
        const isChosen = chosen.includes(packageName);
        const isInstalled = installed?.includes(app);
        const cantApply = isInstalled && isOutside(packageName);
        return (
          <AppTile
            packageName={packageName}
            name={name}
            mark={
              cantApply && (
                <Tooltip title={outsideVpn}>
                  <OutsideIcon sx={{ ml: 0.5, fontSize: 16, color: isChosen ? "error.main" : "onSurfaceVariant" }} />
                </Tooltip>
              )
            }
            detail={
              cantApply && isChosen ? (
                <Box component="span" sx={{ color: "error.main" }}>
                  {ruleWontApply}
                </Box>
              ) : isInstalled ? undefined : (
                notInstalled
              )
            }
            checked={isChosen}
            isFirst={app === filter.shown[0]}
            isLast={app === filter.shown.at(-1)}
            onTap={() =>
              onChange(isChosen ? chosen.filter((other) => other !== packageName) : [...chosen, packageName])
            }
          />
        );
      }}
    </AppsPage>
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
  const mode = useWatch(Preferences.perAppProxyModeInUse);
  const listed = useWatch(publishedLists[mode ?? "exclude"]);
  return (packageName: string) => {
    const isListed = listed.includes(packageName);
    return mode === "include" ? listed.length > 0 && !isListed : mode === "exclude" && isListed;
  };
}
