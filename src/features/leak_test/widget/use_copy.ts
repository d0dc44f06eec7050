import { hapticServiceProvider } from "../../../core/haptic/haptic_service.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { useContainer } from "../../../core/state/react.tsx";

const logger = appLogger("LeakTestPage");

/** Copies a text and says so. */
export function useCopy(): (text: string) => Promise<void> {
  const { copied } = useTranslations().pages.leakTest;
  const app = useContainer();
  return async (text) => {
    try {
      await app.read(platformProvider).device.writeClipboard(text);
      void app.read(hapticServiceProvider).lightImpact();
      app.read(inAppNotificationControllerProvider).showSuccessToast(copied);
    } catch (error) {
      logger.warning("could not copy", error);
    }
  };
}
