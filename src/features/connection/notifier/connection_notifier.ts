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
import { exceptionHandler } from "../../../core/utils/exception_handler.ts";
import { success } from "../../../core/utils/result.ts";
import { sameValue } from "../../../core/utils/same_value.ts";
import { TaskQueue } from "../../../core/utils/task_queue.ts";
import { stopTimeout, stopTimeoutText } from "../../../korvanecore/core_interface/core_interface_mobile.ts";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";
import { type Answer, type ConnectionRepository, connectionRepositoryProvider } from "../data/connection_repository.ts";
import {
  asConnectionFailure,
  type ConnectionFailure,
  UnexpectedConnectionFailure,
} from "../model/connection_failure.ts";
import {
  Connecting,
  type ConnectionStatus,
  Disconnected,
  Disconnecting,
  NotResponding,
} from "../model/connection_status.ts";

const logger = appLogger("ConnectionNotifier");

/**
 * The one who connects, disconnects and reconnects the tunnel, and its state for everyone.
 *
 * The state is what the core told last, unless a start or a stop is under way of which the core doesn't know yet.
 */
export class ConnectionNotifier extends AsyncNotifier<ConnectionStatus> {
  #told: ConnectionStatus | undefined;
  #underWay: Connecting | Disconnecting | undefined;
  readonly #changes = new Subject<void>();
  /** Aborted by the next start or stop: what belongs to this one has no effects any more. */
  #turn = new AbortController();
  readonly #reloads = new TaskQueue();
  /** What changed while the tunnel could not take it over. */
  #waiting: ProfileEntity | undefined;

  build(): Observable<ConnectionStatus> {
    const { ref } = this;
    ref.listen(activeProfileProvider, (before, { value: profile = null }) => {
      if (before?.value && before.value.id !== profile?.id) void this.reconnect(profile);
    });
    const told = ref.watch(connectionRepositoryProvider).watchConnectionStatus();
    const overdueStops = told
      .pipe(switchMap((status) => (status instanceof Disconnecting ? timer(stopTimeout) : EMPTY)))
      .subscribe(() => this.#failForeignStop());
    ref.onDispose(() => overdueStops.unsubscribe());
    return merge(told.pipe(tap((status) => this.#hear(status))), this.#changes).pipe(
      map(() => this.#shown),
      filter((status) => status !== undefined),
      distinctUntilChanged<ConnectionStatus>(sameValue),
      tap((status) => {
        const isFailure = status instanceof Disconnected && status.connectionFailure;
        logger[isFailure ? "error" : "info"](`connection status: ${status.format()}`);
      }),
    );
  }

  /** What a tap on the connect button does. */
  async toggleConnection(): Promise<void> {
    const status = this.#shown;
    const haptics = this.ref.read(hapticServiceProvider);
    if (!status) return;
    if (status instanceof Disconnecting) return logger.warning("switching status, debounce");
    if (status instanceof Disconnected) {
      void haptics.lightImpact();
      await this.#connect();
      return;
    }
    void haptics.mediumImpact();
    this.#rememberStart(false);
    return this.#disconnect();
  }

  /** Has a running tunnel take over this profile and the options as they are now; without a profile it ends. */
  async reconnect(profile: ProfileEntity | null): Promise<void> {
    await (profile ? this.reload(profile) : this.abortConnection());
  }

  /** A reconnect for callers that act on its failure, of which the user has been told already. */
  async reload(profile: ProfileEntity): Answer {
    const status = this.#shown;
    this.#waiting = status instanceof Connecting ? profile : undefined;
    if (!status?.isRunning) return success();
    const { signal } = this.#turn;
    // One after another, or the older profile could win.
    return this.#reloads.run(async () => {
      if (signal.aborted) return success();
      logger.info("reconnecting");
      this.#rememberStart(true);
      const result = await this.#repository.reconnect(profile, signal);
      if (signal.aborted) return success();
      if (!result.ok) this.#tell("error reconnecting", result.failure);
      return result;
    });
  }

  /** Stops the tunnel and starts it again, for options that it can't take over while it runs. */
  async restart(): Answer {
    const turn = this.#begin(new Disconnecting());
    const result = await this.#repository.disconnect();
    if (!result.ok) {
      logger.warning("the core did not stop in time", result.failure);
      const stop = this.#repository.watchConnectionStatus().pipe(first((status) => status instanceof Disconnected));
      const hasStopped = await firstValueFrom(race(stop, timer(15_000)));
      if (!hasStopped && !turn.aborted) {
        this.#failStop(result.failure);
        // The user never asked for an end, so a tunnel that stops after all is started again.
        stop.subscribe(() => turn.aborted || void this.#connect());
        return result;
      }
    }
    return turn.aborted ? success() : this.#connect();
  }

  /** Stops the tunnel if it runs or starts, although the user didn't ask for it. */
  async abortConnection(): Promise<void> {
    if (!this.#shown || this.#shown instanceof Disconnected) return;
    logger.debug("aborting connection");
    await this.#disconnect();
  }

  async #connect(): Answer {
    const turn = this.#begin();
    const result = await exceptionHandler(async () => {
      const profile = await this.ref.read(activeProfileProvider.future);
      if (turn.aborted) return success();
      if (!profile) {
        logger.info("no active profile, not connecting");
        return success();
      }
      this.#show(new Connecting());
      this.#rememberStart(true);
      return this.#repository.connect(profile, turn);
    }, asConnectionFailure);
    if (turn.aborted) return success();
    if (!result.ok && !this.#told?.isRunning) this.#told = new Disconnected(result.failure);
    this.#show();
    if (!result.ok) {
      this.#rememberStart(false);
      this.#tell("error connecting", result.failure);
    }
    return result;
  }

  async #disconnect() {
    const turn = this.#begin(new Disconnecting());
    const result = await this.#repository.disconnect();
    if (turn.aborted) return;
    if (!result.ok) return this.#failStop(result.failure);
    // A stop that was asked for is no failure, whatever the core says.
    this.#told = new Disconnected();
    this.#show();
  }

  /** A stop that was asked for elsewhere, or before the page was loaded, gets as much time as the app's own. */
  #failForeignStop() {
    const isHanging = !this.#underWay && this.#told instanceof Disconnecting;
    if (isHanging) this.#failStop(new UnexpectedConnectionFailure(stopTimeoutText));
  }

  /** What can't be stopped still runs, but the core's reports are no longer heard once its service is stopping. */
  #failStop(failure: ConnectionFailure) {
    if (this.#told instanceof Disconnecting) this.#told = new NotResponding();
    this.#show();
    this.#tell("error disconnecting", failure);
  }

  get #repository(): ConnectionRepository {
    return this.ref.read(connectionRepositoryProvider);
  }

  get #shown(): ConnectionStatus | undefined {
    const isStarted = this.#underWay instanceof Connecting && this.#told?.isRunning;
    return isStarted ? this.#told : (this.#underWay ?? this.#told);
  }

  #hear(status: ConnectionStatus) {
    // The first reason for an end says more than what follows from it.
    const isExplained = this.#told instanceof Disconnected && this.#told.connectionFailure !== undefined;
    if (!(isExplained && status instanceof Disconnected)) this.#told = status;
    if (status.isRunning && this.#waiting) void this.reconnect(this.#waiting);
  }

  #begin(underWay?: Connecting | Disconnecting): AbortSignal {
    this.#turn.abort();
    this.#turn = new AbortController();
    this.#waiting = undefined;
    this.#show(underWay);
    return this.#turn.signal;
  }

  /** Without a status nothing is under way any more. */
  #show(underWay?: Connecting | Disconnecting) {
    this.#underWay = underWay;
    this.#changes.next();
  }

  #rememberStart(isStarted: boolean) {
    void this.ref.read(Preferences.startedByUser.notifier).update(isStarted);
  }

  #tell(complaint: string, failure: ConnectionFailure) {
    logger.warning(complaint, failure);
    const text = String(failure);
    if (text.includes("panic")) void errorReporter.report(new Error(text));
    void this.ref.read(dialogNotifierProvider).showCustomAlertFromErr(failure.present(readTranslations(this.ref)));
  }
}

export const connectionNotifierProvider = asyncNotifierProvider(() => new ConnectionNotifier());
