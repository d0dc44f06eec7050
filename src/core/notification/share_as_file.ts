/*
 * Writes a text as UTF-8 into the app's temporary directory and then passes the path on for
 * sharing. A step that throws ends in a log entry and an error toast, not in a rejection for the
 * caller.
 */
import { appDirectoriesProvider } from "../directories/app_directories_provider.ts";
import { readTranslations } from "../localization/translations_provider.ts";
import { appLogger } from "../logger/logger.ts";
import { platformProvider } from "../platform/platform_provider.ts";
import type { ProviderContainer } from "../state/container.ts";
import { uriUtilsProvider } from "../utils/device/uri_utils.ts";
import { inAppNotificationControllerProvider } from "./in_app_notification_controller.ts";

const logger = appLogger("shareAsFile");

/** Hands a text to another app as an attachment; a message can go along. */
export async function shareAsFile(
  app: Pick<ProviderContainer, "read">,
  fileName: string,
  text: string,
  { mimeType = "text/plain", message }: { mimeType?: string; message?: string } = {},
): Promise<void> {
  try {
    const { tempDir } = await app.read(appDirectoriesProvider.future);
    const path = `${tempDir}/${fileName}`;
    // The write is awaited, so that the path isn't handed on before the file is there.
    await app.read(platformProvider).files.write(path, new TextEncoder().encode(text));
    await app.read(uriUtilsProvider).tryShareFile(path, mimeType, message);
  } catch (error) {
    // A failed directory lookup or a rejected share ends here too, not only a failed write.
    logger.warning("writing the file to share failed", error);
    const { file } = readTranslations(app).common.msg.export;
    app.read(inAppNotificationControllerProvider).showErrorToast(file.failure);
  }
}
