import { hapticServiceProvider } from "../../../core/haptic/haptic_service.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { jsonExporterProvider } from "../../../core/notification/json_exporter.ts";
import { useContainer } from "../../../core/state/react.tsx";

/** Copies a text and says so in the given words. */
export function useCopyAndTell(copied: string): (text: string) => Promise<void> {
  const app = useContainer();
  return async (text) => {
    if (!(await app.read(jsonExporterProvider).copyQuietly("a text", text))) return;
    void app.read(hapticServiceProvider).lightImpact();
    app.read(inAppNotificationControllerProvider).showSuccessToast(copied);
  };
}
