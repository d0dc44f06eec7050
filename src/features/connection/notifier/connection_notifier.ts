import {
  distinctUntilChanged,
  EMPTY,
  exhaustMap,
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
import { failure, success } from "../../../core/utils/result.ts";
import { sameValue } from "../../../core/utils/same_value.ts";
import { stopTimeout, stopTimeoutText } from "../../../korvanecore/core_interface/core_interface_mobile.ts";
import { type ConnectionFailure, UnexpectedConnectionFailure } from "../../../singbox/model/connection_failure.ts";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { profileRepositoryProvider } from "../../profile/data/profile_repository.ts";
import {
  type ConnectionRepository,
  type ConnectionResult,
  connectionRepositoryProvider,
} from "../data/connection_repository.ts";
import { momentaryChoicesProvider } from "../data/momentary_choices.ts";
import { runNotesProvider } from "../data/run_notes.ts";
import {
  Connecting,
  type ConnectionStatus,
  Disconnected,
  Disconnecting,
  NotResponding,
} from "../model/connection_status.ts";
import type { Run } from "../model/run.ts";
import { type Plan, RunPlanner } from "./run_planner.ts";

const logger = appLogger("ConnectionNotifier");

/** The stop with which a restart begins. It is told from other stops by its identity. */
const restarting = new Disconnecting();

/** A start that is still going on this long after its page has ended will not end by itself. In milliseconds. */
const abandonedStart = 3000;

/** A reload may fail before the news arrives that the tunnel has ended with it. In milliseconds. */
const statusLag = 1000;

export interface ReconnectOptions {
  /** Reloads although nothing is known to have changed. */
  readonly isForced?: boolean;
  /** Nobody asked for it, so nobody is asked anything: a hop without consent is left out. */
  readonly isQuiet?: boolean;
}

/**
 * The owner of the tunnel: it connects, disconnects, and brings a running tunnel to what is wanted by now. Everybody else
 * only changes data, and may wait for `reconnect`.
 *
 * The state is the core's last report, unless a start or a stop is pending that the core doesn't know of yet.
 */
export class ConnectionNotifier extends AsyncNotifier<ConnectionStatus> {
  #coreStatus: ConnectionStatus | undefined;
  #pending: Connecting | Disconnecting | undefined;
  readonly #changes = new Subject<void>();
  /** Each start or stop aborts the previous attempt, whose remaining steps then have no effect. */
  #attempt = new AbortController();
  #planner!: RunPlanner;
  /** What runs is compared with what is wanted by one after another. */
  readonly #turns = new TaskQueue();
  /** What the running tunnel has refused. It isn't tried again before there is another change. */
  #refused: { readonly run: Run; readonly reason: ConnectionFailure } | undefined;
  /** What the alerts say that are open. Several looks at one wish may fail alike, and so may the profile that takes over. */
  readonly #alerts = new Set<string>();
  /** Why the tunnel is still there although the user has stopped it. Their stop holds until the tunnel has ended. */
  #failedUserStop: ConnectionFailure | undefined;

  build(): Observable<ConnectionStatus> {
    const { ref } = this;
    this.#planner = new RunPlanner(ref);
    this.#attempt = new AbortController();
    ref.listen(activeProfileProvider, (before, { value: now }) => {
      const hop = (profile: typeof now) => [profile?.id, profile?.userOverride?.extraSecurity];
      // A subscription may want a hop by itself. What the user updates by hand calls `reconnect`, which asks for it.
      void this.reconnect({ isQuiet: sameValue(hop(before?.value), hop(now)) });
    });
    ref.listen(momentaryChoicesProvider, () => void this.reconnect());
    const statuses = ref.watch(connectionRepositoryProvider).watchConnectionStatus();
    const overdue = statuses.pipe(
      switchMap((status) => {
        if (status instanceof Disconnecting) return timer(stopTimeout).pipe(tap(() => this.#failExternalStop()));
        if (status instanceof Connecting) {
          return timer(abandonedStart, abandonedStart).pipe(exhaustMap(() => this.#finishStart()));
        }
        return EMPTY;
      }),
    );
    const following = overdue.subscribe();
    ref.onDispose(() => {
      following.unsubscribe();
      this.#attempt.abort();
    });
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
    this.#notes.setWanted(false);
    return this.#disconnect({ isByUser: true });
  }

  /**
   * Brings a running tunnel to what is wanted by now: the active profile, its content and choices, the user's options.
   * Who changes one of these needs this only to wait for the outcome. The user has already been shown a failure.
   */
  async reconnect(options: ReconnectOptions = {}): ConnectionResult {
    if (!this.staysUp) return success(); // a new tunnel is looked at as soon as it runs
    const { signal } = this.#attempt;
    return this.#turns.run(() => this.#follow(signal, options));
  }

  /** Stops the tunnel if it runs or starts, although the user didn't ask for it. */
  async abortConnection(): Promise<void> {
    if (!this.#status || this.#status instanceof Disconnected) return;
    logger.debug("aborting connection");
    await this.#disconnect();
  }

  /** Stops the tunnel because its profile is gone. The device must not bring it back. */
  async endConnection(): Promise<void> {
    this.#notes.setWanted(false);
    await this.abortConnection();
  }

  async #follow(attempt: AbortSignal, { isForced = false, isQuiet = false }: ReconnectOptions): ConnectionResult {
    // A stop from outside of the app, such as the notification's, aborts no attempt.
    const isOver = () => attempt.aborted || !(this.staysUp || this.#status instanceof Connecting);
    if (isOver()) return success();
    const current = this.#note.run;
    const plan = await this.#planner.plan(attempt, { current, isQuiet });
    if (isOver()) return success();
    if (!plan) {
      logger.info("no active profile, disconnecting");
      await this.endConnection();
      return success();
    }
    const { profileId, run, problem } = plan;
    if (!run) return this.#goOnAsBefore(problem, profileId);
    if (problem) this.#reportFailure("the tunnel goes on without a hop", problem);
    if (!isForced) {
      if (this.#refused && sameValue(run, this.#refused.run)) return failure(this.#refused.reason);
      this.#refused = undefined;
      if (sameValue(run, current)) return success();
    }
    if (this.#failedUserStop) return this.#decline(this.#failedUserStop);

    logger.info("reconnecting");
    if (!this.ref.read(Preferences.startedByUser)) this.#notes.setWanted(true);
    const needsNewTunnel = current !== null && !run.options.hasModeOf(current.options);
    const result = await (needsNewTunnel
      ? this.#prepareRestart(run, current, attempt)
      : this.#repository.reconnect(run, attempt));
    if (attempt.aborted) return success();
    if (!result.ok) {
      this.#refused = { run, reason: result.failure };
      return this.#goOnAsBefore(result.failure, profileId);
    }
    if (!needsNewTunnel || isOver()) return result;
    const restarted = await this.#restart(attempt, run);
    if (!restarted.ok) this.#refused = { run, reason: restarted.failure };
    return restarted;
  }

  /** Whatever the core could refuse is given to the running tunnel first, so that no stop is for nothing. */
  async #prepareRestart(run: Run, current: Run, attempt: AbortSignal): ConnectionResult {
    if (run.profileId !== current.profileId || run.content !== current.content) {
      const options = run.options.withModeOf(current.options);
      const result = await this.#repository.reconnect({ ...run, options }, attempt);
      if (!result.ok || attempt.aborted) return result;
    }
    return this.#repository.offerOptions(run.options);
  }

  /** Stops the tunnel and starts it again, for options that a running tunnel can't take over. */
  async #restart(attempt: AbortSignal, run: Run): ConnectionResult {
    this.#notes.expectStart(true);
    this.#setPending(restarting);
    const result = await this.#repository.disconnect();
    if (!result.ok) {
      logger.warning("the core did not stop in time", result.failure);
      const stop = this.#repository.watchConnectionStatus().pipe(first((status) => status instanceof Disconnected));
      const hasStopped = await firstValueFrom(race(stop, timer(15_000)));
      if (attempt.aborted) return success();
      if (!hasStopped) {
        this.#failStop(result.failure); // if it stops after all, it is started then
        return result;
      }
    }
    return this.#finishRestart(attempt, run);
  }

  /** The tunnel is off, and somebody meant to start it again: this page, or one that has ended meanwhile. */
  async #finishRestart(attempt: AbortSignal, run?: Run): ConnectionResult {
    const stopgap = run && !(await this.#planner.isAtHand()) ? run : undefined;
    const isWanted = await this.#notes.isWanted();
    if (attempt.aborted) return success();
    if (isWanted) return this.#start(attempt, this.#note.run, stopgap);
    this.#notes.expectStart(false);
    this.#setPending();
    return success();
  }

  /** The tunnel goes on as it was. So the profile that it runs becomes the active one again; if that is gone, it ends. */
  async #goOnAsBefore(reason: ConnectionFailure, profileId: string): ConnectionResult {
    this.#reportFailure("error reconnecting", reason);
    const end = this.#repository.watchConnectionStatus().pipe(first((status) => !status.isRunning));
    await firstValueFrom(race(end, timer(statusLag)));
    const { run } = this.#note;
    const hasFailed = this.#status instanceof Disconnected && this.#status.connectionFailure !== undefined;
    if (!run || run.profileId === profileId || !(this.staysUp || hasFailed)) return failure(reason);
    if (!(await this.#returnFrom(profileId))) await this.endConnection();
    else if (hasFailed) await this.#start(this.#beginAttempt(), null);
    return failure(reason);
  }

  /** Puts the profile that runs, or ran until a moment ago, in the place of one that can't. Not if it is gone. */
  async #returnFrom(profileId: string): Promise<boolean> {
    const profiles = await this.ref.read(profileRepositoryProvider.future);
    const result = await profiles.replaceActive(profileId, this.#note.run?.profileId ?? "");
    if (!result.ok) return true; // a full disk is no reason to end the tunnel
    this.#refused = undefined; // who picks it again wants it tried again
    void this.reconnect(); // and may do so before anybody has seen the other one
    return result.value;
  }

  async #connect(): ConnectionResult {
    const attempt = this.#beginAttempt();
    this.#failedUserStop = undefined;
    this.#planner.forgetAnswers();
    if (this.ref.read(activeProfileProvider).value !== null) return this.#start(attempt, null);
    logger.info("no active profile, not connecting");
    return success();
  }

  /**
   * Starts what is wanted by now. `before` ran until a moment ago, and can again if the user wants nothing else. `run`
   * starts first, so that nobody is without a tunnel while a question or a download takes its time.
   */
  async #start(attempt: AbortSignal, before: Run | null, run?: Run): ConnectionResult {
    this.#refused = undefined;
    this.#notes.setWanted(true);
    this.#notes.expectStart(true);
    this.#setPending(new Connecting());
    const plan = run ? { profileId: run.profileId, run } : await this.#planner.plan(attempt, { current: before });
    if (attempt.aborted) return success();
    const result = await this.#carryOut(plan, attempt);
    if (attempt.aborted) return success();
    if (!result.ok && run) return this.#start(attempt, before); // its profile may be gone
    const isOther = plan && before && plan.profileId !== before.profileId;
    if (!result.ok && isOther && (await this.#returnFrom(plan.profileId))) {
      this.#reportFailure("going back to the profile that ran", result.failure);
      return this.#start(attempt, before);
    }
    if (!result.ok && !this.#coreStatus?.isRunning) this.#coreStatus = new Disconnected(result.failure);
    this.#setPending();
    if (!result.ok) this.#reportFailure("error connecting", result.failure);
    if (!plan || !result.ok) {
      this.#notes.setWanted(false);
      this.#notes.expectStart(false);
    }
    return result;
  }

  async #carryOut(plan: Plan | null, attempt: AbortSignal): ConnectionResult {
    if (!plan) return success(); // the last profile is gone
    if (!plan.run) return failure(plan.problem);
    if (plan.problem) this.#reportFailure("the tunnel starts without a hop", plan.problem);
    return this.#repository.connect(plan.run, attempt);
  }

  async #disconnect({ isByUser = false } = {}) {
    const attempt = this.#beginAttempt(new Disconnecting());
    this.#notes.expectStart(false);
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

  /** A start whose page has ended may have been cut off before the core was told what to run. */
  async #finishStart() {
    if (this.#pending || !this.#note.isStarting || !this.#repository.isServiceStarted) return;
    const { signal } = this.#attempt;
    const result = await this.#turns.run(() => this.#follow(signal, { isForced: true }));
    if (!result.ok && this.#status instanceof Connecting) await this.abortConnection();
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

  get #notes() {
    return this.ref.read(runNotesProvider.notifier);
  }

  get #note() {
    return this.ref.read(runNotesProvider);
  }

  get #status(): ConnectionStatus | undefined {
    const isStarted = this.#pending instanceof Connecting && this.#coreStatus?.isRunning;
    return isStarted ? this.#coreStatus : (this.#pending ?? this.#coreStatus);
  }

  #onCoreStatus(status: ConnectionStatus) {
    const before = this.#coreStatus;
    // The first failure names the cause of a stop, so later reports don't replace it.
    const isExplained = before instanceof Disconnected && before.connectionFailure !== undefined;
    if (!(isExplained && status instanceof Disconnected)) this.#coreStatus = status;
    if (status instanceof Disconnected) this.#failedUserStop = undefined;
    if (status.isRunning && !before?.isRunning) {
      if (!this.#pending) this.#notes.expectStart(false);
      // What was changed while the tunnel started is compared now. Of a tunnel that ran before the page, nothing is asked.
      void this.reconnect({ isQuiet: !this.#pending });
    }
    if (!this.#pending) this.#followStop(status, before);
  }

  /** A stop that this page hasn't asked for, or no longer waits for. */
  #followStop(status: ConnectionStatus, before: ConnectionStatus | undefined) {
    const isOver = status instanceof Disconnected;
    if (isOver && this.#note.isStarting) return void this.#finishRestart(this.#beginAttempt());
    const isAskedFor = status instanceof Disconnecting || (isOver && !status.connectionFailure);
    if (!isAskedFor || !before || before instanceof Disconnected) return;
    this.#beginAttempt();
    if (isOver) this.#notes.setWanted(false);
  }

  #beginAttempt(pending?: Connecting | Disconnecting): AbortSignal {
    this.#attempt.abort();
    this.#attempt = new AbortController();
    this.#setPending(pending);
    return this.#attempt.signal;
  }

  /** Publishes the start or stop that is pending; without an argument none is. */
  #setPending(pending?: Connecting | Disconnecting) {
    this.#pending = pending;
    this.#changes.next();
  }

  #reportFailure(logMessage: string, failure: ConnectionFailure) {
    logger.warning(logMessage, failure);
    const text = String(failure);
    if (text.includes("panic")) void errorReporter.report(new Error(text));
    if (this.#alerts.has(text)) return;
    this.#alerts.add(text);
    const alert = this.ref
      .read(dialogNotifierProvider)
      .showCustomAlertFromErr(failure.present(readTranslations(this.ref)));
    void alert.finally(() => this.#alerts.delete(text));
  }
}

export const connectionNotifierProvider = asyncNotifierProvider(() => new ConnectionNotifier());
