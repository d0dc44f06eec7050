import AnalyticsIcon from "@mui/icons-material/AnalyticsOutlined";
import { analyticsControllerProvider } from "../../../core/crash/analytics_controller.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { SettingRow } from "../../../core/widget/lists/setting_row.tsx";

export function EnableAnalyticsPrefTile() {
  const { general } = useTranslations().pages.settings;
  const notifier = useWatch(analyticsControllerProvider.notifier);
  return (
    <SettingRow
      kind="switch"
      icon={<AnalyticsIcon />}
      title={general.enableAnalytics}
      subtitle={general.enableAnalyticsMsg}
      checked={useWatch(analyticsControllerProvider, ({ value }) => value ?? false)}
      onChange={(isOn) => (isOn ? notifier.enableAnalytics() : notifier.disableAnalytics())}
    />
  );
}
