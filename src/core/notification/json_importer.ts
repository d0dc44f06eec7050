import { readTranslations } from "../localization/translations_provider.ts";
import { infraLogger } from "../logger/logger.ts";
import { platformProvider } from "../platform/platform_provider.ts";
import { provider } from "../state/provider.ts";
import type { Ref } from "../state/ref.ts";
import { decodeTextBytes } from "../utils/text/decode_text.ts";
import { inAppNotificationControllerProvider } from "./in_app_notification_controller.ts";

const logger = infraLogger("JsonImporter");

/** Gets JSON texts from the user, and tells them how it went. */
export class JsonImporter {
  readonly #ref: Ref;

  constructor(ref: Ref) {
    this.#ref = ref;
  }

  /** None when the user cancels. */
  async pickFile(): Promise<string | null> {
    const files = await this.#ref.read(platformProvider).device.pickFiles({ endings: ["json"] });
    return files?.[0] ? decodeTextBytes(files[0].content) : null;
  }

  /** Whether the work was done; false and silent when it says that the user has changed their mind. */
  async run(content: string, work: () => Promise<boolean>): Promise<boolean> {
    const toasts = this.#ref.read(inAppNotificationControllerProvider);
    const texts = readTranslations(this.#ref).common.msg.import;
    try {
      if (!(await work())) return false;
      toasts.showSuccessToast(texts.success);
      return true;
    } catch (error) {
      logger.warning(`error importing ${content}`, error);
      toasts.showErrorToast(texts.failure);
      return false;
    }
  }
}

export const jsonImporterProvider = provider((ref) => new JsonImporter(ref));
