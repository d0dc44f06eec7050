import { english } from "../localization/translations.ts";
import { translationsProvider } from "../localization/translations_provider.ts";
import { infraLogger } from "../logger/logger.ts";
import { PlatformError } from "../platform/platform_error.ts";
import { platformProvider } from "../platform/platform_provider.ts";
import { provider } from "../state/provider.ts";
import type { Ref } from "../state/ref.ts";
import { inAppNotificationControllerProvider } from "./in_app_notification_controller.ts";

const logger = infraLogger("JsonExporter");

/** Puts JSON texts on the clipboard and into files, and tells the user how that went. */
export class JsonExporter {
  readonly #ref: Ref;

  constructor(ref: Ref) {
    this.#ref = ref;
  }

  /** Whether it was copied. `content` names it in the log; a text that fails to come is told like a failed copy. */
  async copy(content: string, json: string | Promise<string>): Promise<boolean> {
    const isCopied = await this.copyQuietly(content, json);
    const { toasts, texts } = this.#speak();
    if (isCopied) toasts.showSuccessToast(texts.clipboard.success);
    return isCopied;
  }

  /** The same where the view itself shows that it was copied; a failure is still told. */
  async copyQuietly(content: string, json: string | Promise<string>): Promise<boolean> {
    const { toasts, texts } = this.#speak();
    let text: string | undefined;
    try {
      text = await json;
      await this.#ref.read(platformProvider).device.writeClipboard(text);
      return true;
    } catch (error) {
      logger.warning(`error exporting ${content} to clipboard`, error);
      if (text !== undefined && error instanceof PlatformError) toasts.showInfoToast(texts.clipboard.contentTooLarge);
      else toasts.showErrorToast(texts.clipboard.failure);
      return false;
    }
  }

  /** Whether it was saved; a cancel shows nothing. */
  async save(content: string, fileName: string, json: string | Promise<string>): Promise<boolean> {
    const { toasts, texts } = this.#speak();
    try {
      const { device } = this.#ref.read(platformProvider);
      const isSaved = await device.saveFile(fileName, new TextEncoder().encode(await json));
      if (isSaved) toasts.showSuccessToast(texts.file.success);
      return isSaved;
    } catch (error) {
      logger.warning(`error exporting ${content} to json file`, error);
      toasts.showErrorToast(texts.file.failure);
      return false;
    }
  }

  #speak() {
    const t = this.#ref.read(translationsProvider).value ?? english;
    return { toasts: this.#ref.read(inAppNotificationControllerProvider), texts: t.common.msg.export };
  }
}

export const jsonExporterProvider = provider((ref) => new JsonExporter(ref));
