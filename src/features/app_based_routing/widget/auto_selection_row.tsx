import AutoIcon from "@mui/icons-material/AutoAwesomeOutlined";
import RefreshIcon from "@mui/icons-material/RefreshRounded";
import CircularProgress from "@mui/material/CircularProgress";
import IconButton from "@mui/material/IconButton";
import Tooltip from "@mui/material/Tooltip";
import { presentRegionName } from "../../../core/localization/region.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { SettingRow } from "../../../core/widget/lists/setting_row.tsx";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { appBasedRoutingProvider } from "../notifier/app_based_routing.ts";
import { autoSelectionIssueProvider, autoSelectionLoadingProvider } from "../notifier/auto_selection_state.ts";

/** Leaves the choice of apps to the makers' list for the user's region. */
export function AutoSelectionRow() {
  const t = useTranslations();
  const texts = t.pages.settings.routing.appBasedRouting.autoSelection;
  const routing = useWatch(appBasedRoutingProvider.notifier);
  const region = useWatch(ConfigOptions.region);
  const isOn = useWatch(Preferences.autoAppsSelectionRegion) !== null;
  const lastUpdate = useWatch(Preferences.autoAppsSelectionLastUpdate);
  const issue = useWatch(autoSelectionIssueProvider);
  const isLoading = useWatch(autoSelectionLoadingProvider);
  const issueText = issue && (issue === "notFound" ? texts.noList : texts.loadFailed);
  const age = isOn && lastUpdate && texts.updated({ n: daysSince(lastUpdate) });
  return (
    <SettingRow
      kind="switch"
      icon={<AutoIcon />}
      title={texts.title({ region: presentRegionName(region, t) })}
      subtitle={issueText || age}
      checked={isOn}
      disabled={isLoading}
      onChange={(isOn) => routing.setAutoSelection(isOn)}
      buttons={
        isOn || isLoading
          ? [
              // Not disabled meanwhile: a remote control would lose its place.
              <Tooltip key="update" title={texts.performNow}>
                <IconButton aria-disabled={isLoading} onClick={() => !isLoading && routing.updateAutoSelection()}>
                  {isLoading ? <CircularProgress size={24} /> : <RefreshIcon />}
                </IconButton>
              </Tooltip>,
            ]
          : []
      }
    />
  );
}

const startOfDay = (date: Date) => new Date(date).setHours(0, 0, 0, 0);

/** Midnights in between; a day may have 23 or 25 hours. */
const daysSince = (date: Date) => Math.round((startOfDay(new Date()) - startOfDay(date)) / 86_400_000);
