import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import type { PickedFile } from "../../../core/platform/device.ts";
import { asyncData, asyncError, asyncLoading } from "../../../core/state/async_value.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { AsyncNotifier, Notifier } from "../../../core/state/notifier.ts";
import { asyncNotifierProvider, notifierProvider } from "../../../core/state/provider.ts";
import { failure, success } from "../../../core/utils/result.ts";
import { reconnectProvider } from "../../connection/notifier/reconnect.ts";
import {
  ProfileCancelByUserFailure,
  type ProfileDownloadFailure,
  type ProfileFailure,
} from "../model/profile_failure.ts";
import type { UserOverride } from "../model/user_override.ts";
import { type Adding, ProfileAdder } from "./profile_adder.ts";
import { showProfileFailure } from "./show_profile_failure.ts";

const logger = appLogger("AddProfileNotifier");

/**
 * Adds what the user hands the app, one thing at a time: what comes during an add is ignored. The state is loading
 * meanwhile, then true or the failure. Invalidating the provider cancels the add.
 */
export class AddProfileNotifier extends AsyncNotifier<boolean> {
  #cancel = new AbortController();

  build(): boolean {
    const cancel = new AbortController();
    this.#cancel = cancel;
    this.ref.onDispose(() => {
      logger.debug("disposing");
      cancel.abort();
    });
    return false;
  }

  /** Whatever the text is. */
  async addClipboard(text: string): Promise<void> {
    if (text.trim() === "") {
      const { clipboardEmpty } = readTranslations(this.ref).pages.profiles.addFrom;
      return this.ref.read(inAppNotificationControllerProvider).showInfoToast(clipboardEmpty);
    }
    await this.#run((adder) => adder.addText(text));
  }

  async addManual(url: string, userOverride: UserOverride): Promise<void> {
    await this.#run((adder) => adder.addRemote(url, userOverride));
  }

  async addConfig(content: string, name: string): Promise<void> {
    await this.#run((adder) => adder.addLocal(content, { name }));
  }

  /** Succeeds when at least one of them could be added. */
  async addFiles(files: readonly PickedFile[]): Promise<void> {
    if (files.length === 0) return;
    const failures = new Map<PickedFile, ProfileFailure>();
    let added = 0;
    const isDone = await this.#run(async (adder, cancel) => {
      for (const file of files) {
        if (cancel.aborted) break;
        const outcome = await adder.addFile(file);
        if (outcome.ok) added++;
        else if (!(outcome.failure instanceof ProfileCancelByUserFailure)) failures.set(file, outcome.failure);
      }
      const [first = new ProfileCancelByUserFailure()] = failures.values();
      return added > 0 ? success() : failure(first);
    });
    if (!isDone || failures.size === 0) return;
    const names = [...failures.keys()].map(({ name }) => name).join(", ");
    const { filesPartial } = readTranslations(this.ref).pages.profiles.msg.add;
    const toasts = this.ref.read(inAppNotificationControllerProvider);
    toasts.showErrorToast(filesPartial({ added, failed: failures.size, names }));
  }

  /** Gives whether the add succeeded and the user still waits for it. */
  async #run(add: (adder: ProfileAdder, cancel: AbortSignal) => Adding): Promise<boolean> {
    if (this.state.kind === "loading") return false;
    const { ref } = this;
    const { signal } = this.#cancel;
    this.state = asyncLoading;
    const onRetry = (failure: ProfileDownloadFailure, next: number, of: number) =>
      ref.read(addProfileRetryProvider.notifier).show({ failure, next, of });
    const outcome = await add(new ProfileAdder(ref, { cancel: signal, onRetry }), signal);
    if (outcome.ok) {
      logger.info("successfully added profile");
      void ref.read(reconnectProvider)(); // one that was there already may want a hop by now, whose terms are asked for
    } else logger.warning("failed to add profile", outcome.failure);
    if (!ref.isCurrent) return false;

    const texts = readTranslations(ref).pages.profiles.msg;
    if (outcome.ok) {
      this.state = asyncData(true);
      ref.read(inAppNotificationControllerProvider).showSuccessToast(texts.save.success);
    } else {
      this.state = asyncError(outcome.failure);
      const isCancelled = outcome.failure instanceof ProfileCancelByUserFailure;
      if (!isCancelled) void showProfileFailure(ref, outcome.failure, texts.add.failure);
    }
    return outcome.ok;
  }
}

export const addProfileNotifierProvider = asyncNotifierProvider(() => new AddProfileNotifier(), {
  disposeDelay: 60_000,
});

/** Starts an add as soon as no other one runs, so that what the user has confirmed is not ignored. */
export async function addInTurn(
  app: Pick<ProviderContainer, "read">,
  add: (adder: AddProfileNotifier) => Promise<void>,
): Promise<void> {
  while (app.read(addProfileNotifierProvider).kind === "loading") {
    await app.read(addProfileNotifierProvider.future).catch(() => {});
  }
  await add(app.read(addProfileNotifierProvider.notifier));
}

/** A download that failed and is about to be tried again. */
interface DownloadRetry {
  readonly failure: ProfileDownloadFailure;
  /** The number of the next try, and how many there may be. */
  readonly next: number;
  readonly of: number;
}

/** None while no download has failed. */
export class AddProfileRetry extends Notifier<DownloadRetry | null> {
  build(): DownloadRetry | null {
    this.ref.watch(addProfileNotifierProvider, ({ kind }) => kind === "loading"); // no add inherits another's
    return null;
  }

  show(retry: DownloadRetry): void {
    this.state = retry;
  }
}

export const addProfileRetryProvider = notifierProvider(() => new AddProfileRetry(), { disposeDelay: 0 });
