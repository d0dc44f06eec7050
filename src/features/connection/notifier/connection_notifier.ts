import {
  distinctUntilChanged,
  EMPTY,
  filter,
  first,
  firstValueFrom,
  map,
  merge,
  type Observable,
  race,
  Subject,
  switchMap,
  tap,
  timer,
} from "rxjs";
import { errorReporter } from "../../../core/crash/error_reporter.ts";
import { hapticServiceProvider } from "../../../core/haptic/haptic_service.ts";
import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { AsyncNotifier } from "../../../core/state/notifier.ts";
import { asyncNotifierProvider } from "../../../core/state/provider.ts";
import { TaskQueue } from "../../../core/utils/async/task_queue.ts";
import { exceptionHandler } from "../../../core/utils/exception_handler.ts";
import { failure, success } from "../../../core/utils/result.ts";
import { sameValue } from "../../../core/utils/same_value.ts";
import { stopTimeout, stopTimeoutText } from "../../../korvanecore/core_interface/core_interface_mobile.ts";
import {
  asConnectionFailure,
  type ConnectionFailure,
  UnexpectedConnectionFailure,
} from "../../../singbox/model/connection_failure.ts";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";
import {
  type ConnectionRepository,
  type ConnectionResult,
  connectionRepositoryProvider,
} from "../data/connection_repository.ts";
import {
  Connecting,
  type ConnectionStatus,
  Disconnected,
  Disconnecting,
  NotResponding,
} from "../model/connection_status.ts";

const logger = appLogger("ConnectionNotifier");

/** The stop with which a restart begins. It is told from other stops by its identity. */
const restarting = new Disconnecting();

/**
 * Connects, disconnects and reconnects the tunnel, and publishes its status. No other code does so.
 *
 * The state is the core's last report, unless a start or a stop is pending that the core doesn't know of yet.
 */
export class ConnectionNotifier extends AsyncNotifier<ConnectionStatus> {
  #coreStatus: ConnectionStatus | undefined;
  #pending: Connecting | Disconnecting | undefined;
  readonly #changes = new Subject<void>();
  /** Each start or stop aborts the previous attempt, whose remaining steps then have no effect. */
  #attempt = new AbortController();
  readonly #reloads = new TaskQueue();
  /** A profile that changed while the tunnel was starting. It is loaded once the tunnel runs. */
  #deferredProfile: ProfileEntity | undefined;
  /** Why the tunnel is still there although the user has stopped it. Their stop holds until the tunnel has ended. */
  #failedUserStop: ConnectionFailure | undefined;

  build(): Observable<ConnectionStatus> {
    const { ref } = this;
    ref.listen(activeProfileProvider, (before, { value: profile = null }) => {
      if (before?.value && before.value.id !== profile?.id) void this.reconnect(profile);
    });
    const statuses = ref.watch(connectionRepositoryProvider).watchConnectionStatus();
    const overdueStops = statuses
      .pipe(switchMap((status) => (status instanceof Disconnecting ? timer(stopTimeout) : EMPTY)))
      .subscribe(() => this.#failExternalStop());
    ref.onDispose(() => overdueStops.unsubscribe());
    return merge(statuses.pipe(tap((status) => this.#onCoreStatus(status))), this.#changes).pipe(
      map(() => this.#status),
      filter((status) => status !== undefined),
      distinctUntilChanged<ConnectionStatus>(sameValue),
      tap((status) => {
        const isFailure = status instanceof Disconnected && status.connectionFailure;
        logger[isFailure ? "error" : "info"](`connection status: ${status.format()}`);
      }),
    );
  }

  /** Whether the tunnel is on its way to an end, and not just to a new start. */
  get isStoppingForGood(): boolean {
    return this.#status instanceof Disconnecting && this.#status !== restarting;
  }

  /** Whether the tunnel runs, and doesn't just hang in a stop. */
  get staysUp(): boolean {
    return this.#status?.isRunning === true && !(this.#status instanceof NotResponding);
  }

  /** Handles a tap on the connect button. */
  async toggleConnection(): Promise<void> {
    const status = this.#status;
    const haptics = this.ref.read(hapticServiceProvider);
    if (!status) return;
    if (this.isStoppingForGood) return logger.warning("switching status, debounce");
    if (status instanceof Disconnected) {
      void haptics.lightImpact();
      await this.#connect();
      return;
    }
    void haptics.mediumImpact();
    this.#setStartedByUser(false);
    return this.#disconnect({ isByUser: true });
  }

  /** Reloads a running tunnel with this profile and the current options. Without a profile the tunnel stops. */
  async reconnect(profile: ProfileEntity | null): Promise<void> {
    await (profile ? this.reload(profile) : this.abortConnection());
  }

  /** Reloads like `reconnect`, and returns the result. The user has already been shown a failure. */
  async reload(profile: ProfileEntity): ConnectionResult {
    this.#deferredProfile = this.#status instanceof Connecting ? profile : undefined;
    if (!this.staysUp) return success();
    if (this.#failedUserStop) return this.#decline(this.#failedUserStop);
    const { signal } = this.#attempt;
    // Reloads are queued, because an older profile could otherwise be applied last.
    return this.#reloads.run(async () => {
      // A stop from outside of the app, such as the notification's, aborts no attempt.
      const isStillWanted = this.staysUp || this.#status instanceof Connecting;
      if (signal.aborted || !isStillWanted) return success();
      logger.info("reconnecting");
      this.#setStartedByUser(true);
      const result = await this.#repository.reconnect(profile, signal);
      if (signal.aborted) return success();
      if (!result.ok) this.#reportFailure("error reconnecting", result.failure);
      return result;
    });
  }

  /** Stops the tunnel and starts it again, for options that a running tunnel can't apply. */
  async restart(): ConnectionResult {
    if (!this.staysUp) return success();
    if (this.#failedUserStop) return this.#decline(this.#failedUserStop);
    const attempt = this.#beginAttempt(restarting);
    const result = await this.#repository.disconnect();
    if (!result.ok) {
      logger.warning("the core did not stop in time", result.failure);
      const stop = this.#repository.watchConnectionStatus().pipe(first((status) => status instanceof Disconnected));
      const hasStopped = await firstValueFrom(race(stop, timer(15_000)));
      if (!hasStopped && !attempt.aborted) {
        this.#failStop(result.failure);
        // The user never asked for an end, so a tunnel that stops after all is started again.
        stop.subscribe(() => attempt.aborted || void this.#connect());
        return result;
      }
    }
    return attempt.aborted ? success() : this.#connect();
  }

  /** Stops the tunnel if it runs or starts, although the user didn't ask for it. */
  async abortConnection(): Promise<void> {
    if (!this.#status || this.#status instanceof Disconnected) return;
    logger.debug("aborting connection");
    await this.#disconnect();
  }

  async #connect(): ConnectionResult {
    const attempt = this.#beginAttempt();
    this.#failedUserStop = undefined;
    const result = await exceptionHandler(async () => {
      const profile = await this.ref.read(activeProfileProvider.future);
      if (attempt.aborted) return success();
      if (!profile) {
        logger.info("no active profile, not connecting");
        return success();
      }
      this.#setPending(new Connecting());
      this.#setStartedByUser(true);
      return this.#repository.connect(profile, attempt);
    }, asConnectionFailure);
    if (attempt.aborted) return success();
    if (!result.ok && !this.#coreStatus?.isRunning) this.#coreStatus = new Disconnected(result.failure);
    this.#setPending();
    if (!result.ok) {
      this.#setStartedByUser(false);
      this.#reportFailure("error connecting", result.failure);
    }
    return result;
  }

  async #disconnect({ isByUser = false } = {}) {
    const attempt = this.#beginAttempt(new Disconnecting());
    const result = await this.#repository.disconnect();
    if (attempt.aborted) return;
    if (!result.ok) {
      if (isByUser) this.#failedUserStop = result.failure;
      return this.#failStop(result.failure);
    }
    // A stop that was asked for is no failure, whatever the core says.
    this.#coreStatus = new Disconnected();
    this.#setPending();
  }

  /** A stop that began elsewhere, or before the page was loaded, has the same time limit as the app's own. */
  #failExternalStop() {
    const isHanging = !this.#pending && this.#coreStatus instanceof Disconnecting;
    if (isHanging) this.#failStop(new UnexpectedConnectionFailure(stopTimeoutText));
  }

  /** A tunnel that failed to stop still runs, but the core is no longer followed once its service is stopping. */
  #failStop(failure: ConnectionFailure) {
    if (this.#coreStatus instanceof Disconnecting) this.#coreStatus = new NotResponding();
    this.#setPending();
    this.#reportFailure("error disconnecting", failure);
  }

  /** The tunnel looks well, so the user has to hear why it takes no change. */
  #decline(reason: ConnectionFailure) {
    this.#reportFailure("not reconnecting after the user's stop", reason);
    return failure(reason);
  }

  get #repository(): ConnectionRepository {
    return this.ref.read(connectionRepositoryProvider);
  }

  get #status(): ConnectionStatus | undefined {
    const isStarted = this.#pending instanceof Connecting && this.#coreStatus?.isRunning;
    return isStarted ? this.#coreStatus : (this.#pending ?? this.#coreStatus);
  }

  #onCoreStatus(status: ConnectionStatus) {
    // The first failure names the cause of a stop, so later reports don't replace it.
    const isExplained = this.#coreStatus instanceof Disconnected && this.#coreStatus.connectionFailure !== undefined;
    if (!(isExplained && status instanceof Disconnected)) this.#coreStatus = status;
    if (status instanceof Disconnected) this.#failedUserStop = undefined;
    if (status instanceof Disconnecting) this.#deferredProfile = undefined;
    if (status.isRunning && this.#deferredProfile) void this.reconnect(this.#deferredProfile);
  }

  #beginAttempt(pending?: Connecting | Disconnecting): AbortSignal {
    this.#attempt.abort();
    this.#attempt = new AbortController();
    this.#deferredProfile = undefined;
    this.#setPending(pending);
    return this.#attempt.signal;
  }

  /** Publishes the start or stop that is pending; without an argument none is. */
  #setPending(pending?: Connecting | Disconnecting) {
    this.#pending = pending;
    this.#changes.next();
  }

  #setStartedByUser(isStarted: boolean) {
    void this.ref.read(Preferences.startedByUser.notifier).update(isStarted);
  }

  #reportFailure(logMessage: string, failure: ConnectionFailure) {
    logger.warning(logMessage, failure);
    const text = String(failure);
    if (text.includes("panic")) void errorReporter.report(new Error(text));
    void this.ref.read(dialogNotifierProvider).showCustomAlertFromErr(failure.present(readTranslations(this.ref)));
  }
}

export const connectionNotifierProvider = asyncNotifierProvider(() => new ConnectionNotifier());
