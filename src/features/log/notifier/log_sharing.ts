/*
 * Masks the secrets in logs and takes the result to the clipboard or into a file that is then
 * handed to the user. Records are masked line by line as text, whereas an existing log file is cut
 * to its end and masked as bytes. Both ways into a file meet in `#save`, which writes first and
 * offers the file only if that worked. A failed copy or write is logged and shown as a toast, so
 * callers needn't handle it.
 */
import { appDirectoriesProvider } from "../../../core/directories/app_directories_provider.ts";
import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { formatRecord, type LogRecord } from "../../../core/logger/log_record.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { redact } from "../../../core/logger/redact.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import type { Files } from "../../../core/platform/files.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { requireValue } from "../../../core/state/async_value.ts";
import { provider } from "../../../core/state/provider.ts";
import type { Ref } from "../../../core/state/ref.ts";
import { writeLinesToFile } from "../../../core/utils/device/write_lines_to_file.ts";
import { logPathResolverProvider, sharedSize } from "../data/log_path_resolver.ts";
import { withoutSecrets } from "../data/without_secrets.ts";
import { saveFileAs } from "./save_file_as.ts";

const logger = appLogger("LogsShare");
/**
 * The byte of a line break in UTF-8. It can't occur inside a longer character, so raw bytes can be
 * searched for it without decoding them.
 */
const newline = 10;

/** Takes logs out of the app, without the secrets in them. */
export class LogSharing {
  readonly #ref: Ref;

  constructor(ref: Ref) {
    this.#ref = ref;
  }

  /**
   * Resolves even if the clipboard refuses the text: the cause goes to the log and the user sees a
   * toast.
   */
  async copy(records: readonly LogRecord[]): Promise<void> {
    const { clipboard } = readTranslations(this.#ref).common.msg.export;
    const toasts = this.#ref.read(inAppNotificationControllerProvider);
    try {
      await this.#ref.read(platformProvider).device.writeClipboard(linesOf(records).join("\n"));
      toasts.showSuccessToast(clipboard.success);
    } catch (error) {
      logger.error("copying logs failed", error);
      toasts.showErrorToast(clipboard.contentTooLarge);
    }
  }

  exportToFile(records: readonly LogRecord[]): Promise<void> {
    const path = this.#ref.read(logPathResolverProvider).appExportFile();
    // The path is fixed beforehand because the writing and the handing over must name the same
    // file.
    return this.#save(path, (files) => writeLinesToFile(files, path, linesOf(records)));
  }

  /** The file itself stays as it is: a copy of its end goes out. */
  shareFile(path: string): Promise<void> {
    // The app's directories must be loaded by now, as their value is required here without
    // waiting.
    const { tempDir } = requireValue(this.#ref.read(appDirectoriesProvider));
    // The copy keeps the file's own name: `/work/box.log` becomes `box.log` in the temporary
    // directory. A path without a slash is used whole, since -1 + 1 is 0.
    const copy = `${tempDir}/${path.slice(path.lastIndexOf("/") + 1)}`;
    return this.#save(copy, async (files) => {
      // A result shorter than the limit is the whole file and keeps its first line. One of exactly
      // `sharedSize` bytes is treated as cut, and what comes before the first line break goes:
      // `ab\ncd` would leave `cd`.
      const end = await files.read(path, sharedSize);
      // A line that the cut goes through may hold a secret without the name by which it is recognised.
      const log = end.length < sharedSize ? end : end.subarray(end.indexOf(newline) + 1);
      await files.write(copy, await withoutSecrets(log, "secrets"));
    });
  }

  /**
   * Returns early when writing fails, so that no missing or partial file is offered. Handing the
   * file over lies outside the `try`, so an error there reaches the caller.
   */
  async #save(path: string, write: (files: Files) => Promise<void>) {
    try {
      await write(this.#ref.read(platformProvider).files);
    } catch (error) {
      logger.error("writing the log to share failed", error);
      const { fileSaveFailed } = readTranslations(this.#ref).pages.logs;
      this.#ref.read(inAppNotificationControllerProvider).showErrorToast(fileSaveFailed);
      return;
    }
    await saveFileAs(this.#ref, path);
  }
}

/**
 * Masking comes after formatting, so it covers a record's error as well as its message.
 */
const linesOf = (records: readonly LogRecord[]) => records.map((record) => redact(formatRecord(record), "secrets"));

export const logSharingProvider = provider((ref) => new LogSharing(ref));
