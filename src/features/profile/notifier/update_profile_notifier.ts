/*
 * Downloads a remote profile's link again into the same profile, and reconnects if that profile is
 * active. Calls that come during a run share its promise, so a notifier runs one update at a time.
 * The outcome goes to the callers as a result, into the state for two seconds and, unless the
 * update is one of many, to the user as a toast or dialog.
 */
import { hapticServiceProvider } from "../../../core/haptic/haptic_service.ts";
import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { asyncData, asyncError, asyncLoading } from "../../../core/state/async_value.ts";
import { AsyncNotifier } from "../../../core/state/notifier.ts";
import { asyncNotifierProvider, family } from "../../../core/state/provider.ts";
import { exceptionHandler } from "../../../core/utils/exception_handler.ts";
import { type Result, success, valueOrThrow } from "../../../core/utils/result.ts";
import { reconnectProvider } from "../../connection/notifier/reconnect.ts";
import { profileRepositoryProvider } from "../data/profile_repository.ts";
import { asProfileFailure, type ProfileFailure, ProfileNotFoundFailure } from "../model/profile_failure.ts";
import { showProfileFailure } from "./show_profile_failure.ts";
import { downloadSignedIn } from "./sign_in.ts";

interface UpdateOptions {
  /** One of many: nothing is asked or shown. */
  readonly isBulk?: boolean;
}

type Outcome = Result<void, ProfileFailure>;

const logger = appLogger("UpdateProfileNotifier");

/** Updates one subscription. For a moment afterwards the state tells how that went: true, or the failure. */
export class UpdateProfileNotifier extends AsyncNotifier<boolean> {
  readonly #id: string;
  /**
   * Set exactly while an update runs; it doubles as the lock against a second one.
   */
  #running: Promise<Outcome> | undefined;
  #untilIdle: ReturnType<typeof setTimeout> | undefined;

  constructor(id: string) {
    super();
    this.#id = id;
  }

  build(): boolean {
    this.ref.onDispose(() => clearTimeout(this.#untilIdle));
    return false;
  }

  /** Whoever asks during an update gets its outcome. */
  updateProfile(options: UpdateOptions = {}): Promise<Outcome> {
    // The options of a call that joins have no effect: asked for during a bulk update, a single
    // one stays as quiet as the bulk one.
    if (this.#running) return this.#running;
    const release = this.element.hold(); // whoever asked may be gone before it ends
    // Done in finally, so that even a run that rejects gives up the hold and lets the next update
    // start.
    this.#running = this.#run(options).finally(() => {
      this.#running = undefined;
      release();
    });
    return this.#running;
  }

  async #run({ isBulk = false }: UpdateOptions): Promise<Outcome> {
    // The timer of an update that ended less than two seconds ago would otherwise put false over
    // the loading state.
    clearTimeout(this.#untilIdle);
    this.state = asyncLoading;
    if (!isBulk) await this.ref.read(hapticServiceProvider).lightImpact();
    // The steps inside throw their failures through valueOrThrow; here they become a failed result
    // again, so the lines below have one shape to deal with.
    const outcome = await exceptionHandler(() => this.#update(isBulk), asProfileFailure);
    if (outcome.ok) logger.info("successfully updated profile");
    else logger.warning("failed to update profile", outcome.failure);
    this.state = outcome.ok ? asyncData(true) : asyncError(outcome.failure);
    // Not awaited: a failure dialog stays until the user closes it, and the update would count as
    // running for that long.
    if (!isBulk) void this.#tell(outcome);
    // A failure is cleared like a success: if the update ends at second 0, the state is false
    // again at second 2, unless a new update has started by then.
    this.#untilIdle = setTimeout(() => {
      this.state = asyncData(false);
    }, 2000);
    return outcome;
  }

  async #update(isBulk: boolean): Promise<Outcome> {
    const profileId = this.#id;
    const profiles = await this.ref.read(profileRepositoryProvider.future);
    const profile = valueOrThrow(await profiles.getById(profileId));
    // Covers a profile that is gone as well as one that has no link to download from.
    if (profile?.type !== "remote") throw new ProfileNotFoundFailure();
    const download = (link: string) => profiles.upsertRemote(link, { profileId });
    // In bulk the link is downloaded directly, so a server that wants a password makes for a plain
    // failure instead of a dialog.
    valueOrThrow(await (isBulk ? download(profile.url) : downloadSignedIn(this.ref, profile.url, download)));
    if (!profile.active) return success();
    const reconnecting = this.ref.read(reconnectProvider)({ isQuiet: isBulk });
    if (!isBulk) await reconnecting; // the next subscription doesn't wait for the tunnel
    return success();
  }

  async #tell(outcome: Outcome) {
    const texts = readTranslations(this.ref).pages.profiles.msg.update;
    if (outcome.ok) return this.ref.read(inAppNotificationControllerProvider).showSuccessToast(texts.success);
    const profiles = await this.ref.read(profileRepositoryProvider.future);
    const profile = await profiles.getById(this.#id);
    // A lookup that fails itself doesn't count as deleted, so the update's failure is still shown.
    const isDeleted = profile.ok && !profile.value; // while the user waited
    if (!isDeleted) await showProfileFailure(this.ref, outcome.failure, texts.failure);
  }
}

/** By the profile's id. */
export const updateProfileNotifierProvider = family((id: string) =>
  asyncNotifierProvider(() => new UpdateProfileNotifier(id), { disposeDelay: 60_000 }),
);
