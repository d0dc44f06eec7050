import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";
import { decodeQrCodes } from "../data/decode_qr_codes.ts";

const logger = appLogger("QrImageNotifier");

/** Reads the QR codes in image files, one file at a time; the state is whether it is busy with one. */
export class QrImageNotifier extends Notifier<boolean> {
  build(): boolean {
    return false;
  }

  /** The texts that the user wants of those in the image; what is wrong with it they are told. */
  async image(content: Uint8Array): Promise<readonly string[]> {
    if (this.state) return [];
    this.state = true;
    try {
      const texts = await this.#decode(content);
      return texts.length > 1 ? ((await this.ref.read(dialogNotifierProvider).showQrCodes(texts)) ?? []) : texts;
    } finally {
      this.state = false;
    }
  }

  async #decode(content: Uint8Array): Promise<readonly string[]> {
    const { addFrom, qrImage } = readTranslations(this.ref).pages.profiles;
    const toasts = this.ref.read(inAppNotificationControllerProvider);
    try {
      const texts = await decodeQrCodes(content);
      logger.debug(`read ${texts.length} QR codes`);
      if (texts.length === 0) toasts.showInfoToast(addFrom.fileEmpty);
      return texts;
    } catch (error) {
      logger.warning("could not read the image", error);
      toasts.showErrorToast(qrImage.unreadable);
      return [];
    }
  }
}

export const qrImageNotifierProvider = notifierProvider(() => new QrImageNotifier());
