import { translationsProvider } from "../../../core/localization/translations_provider.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { refusedWriteNoticeProvider } from "../../../core/notification/refused_write_notice.ts";
import { type SharedPreferences, sharedPreferencesProvider } from "../../../core/preferences/shared_preferences.ts";
import { requireValue } from "../../../core/state/async_value.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider, provider } from "../../../core/state/provider.ts";
import { TaskQueue } from "../../../core/utils/async/task_queue.ts";
import { parseIso, toLocalIso } from "../../../core/utils/format/local_iso.ts";
import { LogLevel } from "../../../singbox/model/log_level.ts";
import { optionTable } from "../../settings/data/option_table.ts";

/** How long detailed logging lasts, in minutes. */
export const traceMinutes = 10;
const duration = traceMinutes * 60_000;

const untilKey = "trace-session-until";
const levelBeforeKey = "trace-session-level-before";

const logger = appLogger("TraceSession");

/** A while in which the core logs everything, for a problem report; the state is its end. */
export class TraceSessionNotifier extends Notifier<Date | null> {
  #timer: ReturnType<typeof setTimeout> | undefined;
  /** A start may not get between the steps of an end. */
  readonly #steps = new TaskQueue();

  build(): Date | null {
    this.ref.onDispose(() => clearTimeout(this.#timer));
    const until = parseIso(this.#preferences.getString(untilKey) ?? "");
    if (!until) return null;
    const timeLeft = until.getTime() - Date.now();
    // It ran out while the app was closed, or the clock was set back.
    if (timeLeft <= 0 || timeLeft > duration) {
      void this.#end();
      return null;
    }
    this.#schedule(until);
    return until;
  }

  get active(): boolean {
    return this.state !== null;
  }

  /** The level that the core goes back to. */
  get levelBefore(): LogLevel | null {
    const name = this.#preferences.getString(levelBeforeKey);
    return LogLevel.values.find((level) => level === name) ?? null;
  }

  /** Starts a session, or has the running one begin anew. */
  start(): Promise<void> {
    return this.#enqueue(async () => {
      const level = this.ref.read(optionTable.logLevel);
      if (!this.active) await this.#preferences.setString(levelBeforeKey, level);
      const until = new Date(Date.now() + duration);
      await this.#preferences.setString(untilKey, until.toISOString());
      this.#schedule(until);
      this.state = until;
      logger.info(`trace logging on until ${toLocalIso(until).replace("T", " ")} (was ${level})`);
      if (level !== "trace") await this.ref.read(optionTable.logLevel.notifier).update("trace");
    });
  }

  stop(): Promise<void> {
    return this.#end();
  }

  #schedule(until: Date) {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => this.#end({ isTimedOut: true }), until.getTime() - Date.now());
  }

  #end({ isTimedOut = false } = {}): Promise<void> {
    return this.#enqueue(async () => {
      clearTimeout(this.#timer);
      const wasActive = this.active;
      const level = this.levelBefore ?? "warn";
      // Another level is the user's own choice since.
      if (this.ref.read(optionTable.logLevel) === "trace" && level !== "trace") {
        await this.ref.read(optionTable.logLevel.notifier).update(level);
      }
      await this.#preferences.remove(untilKey);
      await this.#preferences.remove(levelBeforeKey);
      this.state = null;
      logger.info(`trace logging off, back to ${level}`);
      if (isTimedOut && wasActive) this.#tellEnd();
    });
  }

  /** Never fails: the user is told when the device refuses a write. */
  async #enqueue(step: () => Promise<void>): Promise<void> {
    await this.#steps.run(() => this.ref.read(refusedWriteNoticeProvider).attempt("the trace session", step));
  }

  #tellEnd() {
    const t = this.ref.read(translationsProvider).value;
    if (t) this.ref.read(inAppNotificationControllerProvider).showInfoToast(t.dialogs.crashReport.trace.ended);
  }

  get #preferences(): SharedPreferences {
    return requireValue(this.ref.read(sharedPreferencesProvider));
  }
}

export const traceSessionProvider = notifierProvider(() => new TraceSessionNotifier());

/** The core's log level apart from detailed logging, which only lasts a while. */
export const lastingLogLevelProvider = provider((ref): LogLevel => {
  const level = ref.watch(optionTable.logLevel);
  const isTraced = level === "trace" && ref.watch(traceSessionProvider) !== null;
  return (isTraced && ref.read(traceSessionProvider.notifier).levelBefore) || level;
});
