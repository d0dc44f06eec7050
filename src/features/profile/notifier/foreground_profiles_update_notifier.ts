/*
 * Keeps remote profiles up to date with a loop that looks, pauses and looks again, and offers a
 * forced run for the user. Both go through one queue, and both end by storing the time of the
 * check, from which the next pause is worked out. A cycle picks the subscriptions that are due,
 * updates them in turn and sorts failures into faults of the subscription and of the network.
 * Those with a lasting fault of their own are given up, while network faults keep being tried.
 * What is failing, and since when, is kept in the preferences between cycles.
 */
import { defer, repeat, timer } from "rxjs";
import { appLogger } from "../../../core/logger/logger.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";
import { TaskQueue } from "../../../core/utils/async/task_queue.ts";
import { valueOrThrow } from "../../../core/utils/result.ts";
import { profileRepositoryProvider } from "../data/profile_repository.ts";
import { ProfilesUpdatePreferences } from "../data/profiles_update_preferences.ts";
import { DownloadProblem } from "../model/download_problem.ts";
import type { RemoteProfileEntity } from "../model/profile_entity.ts";
import {
  ProfileDownloadFailure,
  type ProfileFailure,
  ProfileInvalidConfigFailure,
  ProfileNotFoundFailure,
} from "../model/profile_failure.ts";
import { gaveUp } from "../model/profiles_update_run.ts";
import { profilesUpdateRunProvider } from "./profiles_update_run_notifier.ts";
import { updateProfileNotifierProvider } from "./update_profile_notifier.ts";

/** Milliseconds from the end of one look at the subscriptions to the next. */
const interval = 900_000;
/**
 * The least pause between cycles. If the last check could not be stored, or the clock was set
 * back, the time until due is 0 or less, and the loop would otherwise run without a break.
 */
const shortestWait = 300_000;

const logger = appLogger("ForegroundProfilesUpdateNotifier");

/** While the app is in use, updates the subscriptions that are due, one after another. */
export class ForegroundProfilesUpdateNotifier extends Notifier<void> {
  /**
   * Shared by automatic and manual cycles. Each reads the stored failures, changes a copy and
   * writes it back whole, so two at once would overwrite each other's results.
   */
  readonly #cycles = new TaskQueue();

  build(): void {
    const isReady = this.ref.watch(Preferences.introCompleted);
    logger.debug(isReady ? "intro done, starting" : "intro in process, skipping");
    if (!isReady) return;
    // Errors are caught within the cycle because `repeat` starts over only after a completion; one
    // error that got through would end the loop.
    const cycle = () => this.#runCycle({ isForced: false }).catch((error) => logger.error("update failed", error));
    // The pause is worked out anew when a cycle has ended. If the last check was 10 minutes ago,
    // it is 5 minutes; right after a check it is 15.
    const cycles = defer(cycle).pipe(repeat({ delay: () => timer(Math.max(shortestWait, this.#untilDue())) }));
    const running = cycles.subscribe();
    // Stops the pause and further cycles. One that is already under way runs to its end.
    this.ref.onDispose(() => running.unsubscribe());
  }

  /** Updates all subscriptions because the user wants it, and shows how it goes. */
  async trigger(): Promise<void> {
    const run = this.ref.read(profilesUpdateRunProvider.notifier);
    // A second call returns right away, without waiting for the run that is going on.
    if (run.isRunning) return;
    logger.debug("triggering update");
    // Begins before the queue is entered, so the run can be shown while an automatic cycle is
    // still finishing.
    run.begin();
    await this.#runCycle({ isForced: true }).catch((error) => logger.error("manual update failed", error));
    // Reached after a failure too, since the error is caught above; a run left unfinished would
    // block later ones.
    run.finish();
  }

  #runCycle({ isForced }: { isForced: boolean }): Promise<void> {
    return this.#cycles.run(async () => {
      const lastCheck = this.ref.read(ProfilesUpdatePreferences.lastCheck);
      // Checked inside the queue, so an automatic cycle that waited behind a manual run sees the
      // fresh check and does nothing.
      if (!isForced && this.#untilDue() > 0) return logger.debug(`too soon! previous run: [${lastCheck}]`);
      logger.debug(`${isForced ? "[FORCED] " : ""}running, previous run: [${lastCheck}]`);
      try {
        await this.#updateProfiles(isForced);
      } finally {
        // Also recorded when the update throws. Otherwise the check would stay overdue and the
        // loop would try every 5 minutes instead of every 15.
        await this.ref.read(ProfilesUpdatePreferences.lastCheck.notifier).update(new Date());
      }
    });
  }

  /** Not above 0 when it is time to look again. */
  #untilDue(): number {
    // Without an earlier check this counts from 1970, so a look is due at once.
    const sinceCheck = Date.now() - (this.ref.read(ProfilesUpdatePreferences.lastCheck)?.getTime() ?? 0);
    return sinceCheck < 0 ? 0 : interval - sinceCheck; // the clock may have been ahead
  }

  async #updateProfiles(isForced: boolean): Promise<void> {
    const run = isForced ? this.ref.read(profilesUpdateRunProvider.notifier) : undefined;
    const repository = await this.ref.read(profileRepositoryProvider.future);
    // Throws if the list can't be read, before anything is written, so the stored failures stay as
    // they were.
    const profiles = valueOrThrow(await repository.getAll());
    const subscriptions = profiles.filter((profile) => profile.type === "remote");
    const stored = this.ref.read(ProfilesUpdatePreferences.failingSince);
    // A failure lapses when its profile is gone or has been updated since, by whatever means. An
    // update at the very same moment doesn't clear it.
    const isStillFailing = ([id, since]: [string, Date]) =>
      subscriptions.some((profile) => profile.id === id && profile.lastUpdate <= since);
    const failing = new Map([...stored].filter(isStillFailing));
    const onNetwork = new Set(this.ref.read(ProfilesUpdatePreferences.failingOnNetwork));

    // Hides the date of a network failure from the decision to give up, so such a subscription is
    // tried again whenever it is due.
    const failingSince = ({ id }: RemoteProfileEntity) => (onNetwork.has(id) ? undefined : failing.get(id));
    const due = subscriptions.filter((profile) => isForced || isDue(profile, failingSince(profile)));
    run?.plan(due, profiles.length - subscriptions.length);
    for (const profile of due) {
      const { id } = profile;
      run?.step(id, "updating");
      const outcome = await this.ref.read(updateProfileNotifierProvider(id).notifier).updateProfile({ isBulk: true });
      if (outcome.ok) {
        failing.delete(id);
        run?.step(id, "updated");
      } else if (outcome.failure instanceof ProfileNotFoundFailure) {
        run?.forget(new Set([id])); // deleted meanwhile
      } else {
        const error = outcome.failure;
        const fault = faultOf(error);
        // Counts from when the update was due, or from now if it was forced earlier. Due at hour
        // 24 and tried at hour 100, it has been failing since hour 24. If no fault was found, an
        // earlier date stays.
        if (fault) failing.set(id, new Date(Math.min(dueAt(profile), Date.now())));
        // The other branch also takes tries without a fault: an outage after a server's fault
        // turns the whole failure into a network problem.
        if (fault === "subscription") onNetwork.delete(id);
        else onNetwork.add(id);
        run?.step(id, "failed", { error, failingSince: failing.get(id), isNetworkProblem: onNetwork.has(id) });
      }
    }
    // Drops the ids that were added without a failure on record, and those that have since been
    // updated or deleted.
    const failingOnNetwork = [...onNetwork].filter((id) => failing.has(id));
    await this.ref.read(ProfilesUpdatePreferences.failingOnNetwork.notifier).update(failingOnNetwork);
    await this.ref.read(ProfilesUpdatePreferences.failingSince.notifier).update(failing);
  }
}

/**
 * The interval is in milliseconds. Without options this is the time of the last update itself.
 */
const dueAt = ({ lastUpdate, options }: RemoteProfileEntity) => lastUpdate.getTime() + (options?.updateInterval ?? 0);

function isDue(profile: RemoteProfileEntity, failingSince: Date | undefined): boolean {
  const { id, lastUpdate, options } = profile;
  if (gaveUp(failingSince)) {
    logger.debug(`skipping profile [${id}] update: failing since [${failingSince}]`);
    return false;
  }
  // Without options a profile is not due by itself and is updated only in forced runs.
  const now = Date.now();
  // The clock may have been ahead at the last update.
  if (options && (dueAt(profile) <= now || lastUpdate.getTime() > now)) return true;
  const hours = options ? `${options.updateInterval / 3_600_000} h` : "none";
  logger.debug(`skipping profile [${id}] update. last successful update: [${lastUpdate}] - interval: [${hours}]`);
  return false;
}

/** Where the fault lies; none when a try says nothing about the subscription, nor about the way to it. */
function faultOf(failure: ProfileFailure): "subscription" | "network" | undefined {
  // Something arrived, but it is no usable configuration. If what was received is not known, no
  // side is blamed.
  if (failure instanceof ProfileInvalidConfigFailure) {
    if (failure.linkFailure) return undefined; // the subscription itself has come
    // A Wi-Fi that wants a login answers with its own page.
    return failure.received && (failure.received.kind === "html" ? "network" : "subscription");
  }
  if (!(failure instanceof ProfileDownloadFailure)) return undefined;
  // The device being offline or the core being gone tells nothing about the server, so this comes
  // before the sides are looked at.
  if (failure.problem === "noInternet" || failure.detail === "core: unavailable") return undefined;
  if (failure.statusCode === 511) return "network"; // a Wi-Fi that says so
  // A fault on neither the provider's nor the subscription's side is put down to the network,
  // which is the milder outcome: the updates go on.
  const { side } = DownloadProblem.traits(failure.problem);
  return side === "provider" || side === "subscription" ? "subscription" : "network";
}

/** Lives as long as the app view listens. */
export const foregroundProfilesUpdateNotifierProvider = notifierProvider(() => new ForegroundProfilesUpdateNotifier());
