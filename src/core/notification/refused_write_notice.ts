import { readTranslations } from "../localization/translations_provider.ts";
import { infraLogger } from "../logger/logger.ts";
import { sharedPreferencesProvider } from "../preferences/shared_preferences.ts";
import { requireValue } from "../state/async_value.ts";
import { provider } from "../state/provider.ts";
import type { Ref } from "../state/ref.ts";
import { Throttler } from "../utils/async/throttler.ts";
import { inAppNotificationControllerProvider } from "./in_app_notification_controller.ts";

const logger = infraLogger("RefusedWriteNotice");

/** Tells the user that the device didn't store a change. It hears of refused preferences by itself. */
export class RefusedWriteNotice {
  readonly #ref: Ref;
  /** One action may take many writes. Those that follow the first find its toast still on screen. */
  readonly #throttler = new Throttler(3000);

  constructor(ref: Ref) {
    this.#ref = ref;
    const refusals = ref.watch(sharedPreferencesProvider, requireValue).refusals.subscribe(() => this.#show());
    ref.onDispose(() => refusals.unsubscribe());
  }

  /** Runs a write to the database or to a file, and answers whether it was stored. `content` names it in the log. */
  async attempt(content: string, write: () => Promise<unknown>): Promise<boolean> {
    try {
      await write();
      return true;
    } catch (error) {
      logger.warning(`error storing ${content}`, error);
      this.#show();
      return false;
    }
  }

  #show() {
    const { fileSaveFailed } = readTranslations(this.#ref).pages.logs;
    this.#throttler.call(() => this.#ref.read(inAppNotificationControllerProvider).showErrorToast(fileSaveFailed));
  }
}

export const refusedWriteNoticeProvider = provider((ref) => new RefusedWriteNotice(ref));
