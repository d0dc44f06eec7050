/*
 * Writes a text into the app's temporary directory and offers that file to other apps through the
 * URI utilities; it also turns a free-form name into a usable file name. The steps run strictly in
 * order, since the path depends on the directory and the share needs the finished file. If one of
 * them fails, a log entry and an error toast follow, and the caller gets no rejection from it.
 */
import { appDirectoriesProvider } from "../../../core/directories/app_directories_provider.ts";
import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { uriUtilsProvider } from "../../../core/utils/device/uri_utils.ts";
import { cutText } from "../../../core/utils/text/cut_text.ts";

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
    // TextEncoder produces UTF-8, whatever the MIME type says.
    await app.read(platformProvider).files.write(path, new TextEncoder().encode(text));
    await app.read(uriUtilsProvider).tryShareFile(path, mimeType, message);
  } catch (error) {
    logger.warning("writing the file to share failed", error);
    const { file } = readTranslations(app).common.msg.export;
    app.read(inAppNotificationControllerProvider).showErrorToast(file.failure);
  }
}

/** A name that every file system takes. */
export function sharedFileName(name: string, ending: string): string {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: these are what has to go
  const safe = name.replace(/[\\/:*?"<>|\x00-\x1f]/g, "_");
  // The second trim is for a cut that falls right behind a space. `a/b ` with `txt` gives
  // `a_b.txt`, and a name of nothing but spaces becomes `profile.txt`.
  return `${cutText(safe.trim(), 80).trim() || "profile"}.${ending}`;
}
