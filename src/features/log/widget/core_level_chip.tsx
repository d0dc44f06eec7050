import { useTranslations } from "../../../core/localization/use_translations.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { usePreference } from "../../../core/preferences/use_preference.ts";
import { useContainer } from "../../../core/state/react.tsx";
import { DropdownChip } from "../../../core/widget/inputs/dropdown_chip.tsx";
import { LogLevel } from "../../../singbox/model/log_level.ts";
import { Disconnected } from "../../connection/model/connection_status.ts";
import { connectionNotifierProvider } from "../../connection/notifier/connection_notifier.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";

/** How much the core logs from its next start on. */
export function CoreLevelChip() {
  const { coreLogLevel, coreLogLevelMsg } = useTranslations().pages.logs;
  const app = useContainer();
  const [level, store] = usePreference(ConfigOptions.logLevel);
  const pick = async (choice: LogLevel) => {
    await store(choice);
    const { value: status } = app.read(connectionNotifierProvider);
    if (!status || status instanceof Disconnected) return;
    app.read(inAppNotificationControllerProvider).showInfoToast(coreLogLevelMsg);
  };
  return (
    <DropdownChip
      label={coreLogLevel}
      value={level}
      choices={LogLevel.choices}
      nameOf={(choice) => choice}
      onPick={pick}
    />
  );
}
