import type { LogCategory } from "../../../core/logger/log_category.ts";
import type { Level } from "../../../core/logger/log_level.ts";
import type { LogRecord } from "../../../core/logger/log_record.ts";
import { logRing } from "../../../core/logger/log_ring.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";

export interface LogFilter {
  readonly category: LogCategory | null;
  readonly minLevel: Level;
  readonly text: string;
}

interface LogsOverviewState extends LogFilter {
  /** What passes the filter, oldest first. */
  readonly logs: readonly LogRecord[];
  /** New records don't show up until the user resumes. */
  readonly paused: boolean;
}

const logger = appLogger("LogsOverviewNotifier");

/** The app's latest log records as the user wants to see them. */
export class LogsOverviewNotifier extends Notifier<LogsOverviewState> {
  #seenChanges = -1;
  #isVisible = true;

  build(): LogsOverviewState {
    // Looks now and then, since a busy core logs hundreds of records a second.
    const timer = setInterval(() => {
      if (this.#isVisible && !this.state.paused && logRing.changes !== this.#seenChanges) this.#refresh();
    }, 400);
    this.ref.onDispose(() => clearInterval(timer));
    return this.#view({
      category: this.ref.read(Preferences.logFilterCategory),
      minLevel: this.ref.read(Preferences.logFilterLevel),
      text: "",
      paused: false,
    });
  }

  /** Comparing thousands of records would take longer than drawing the few that are seen. */
  isSame(): boolean {
    return false;
  }

  filterText(text: string): void {
    this.#refresh({ text });
  }

  async filterLevel(minLevel: Level): Promise<void> {
    this.#refresh({ minLevel });
    await this.ref.read(Preferences.logFilterLevel.notifier).update(minLevel);
  }

  async filterCategory(category: LogCategory | null): Promise<void> {
    this.#refresh({ category });
    await this.ref.read(Preferences.logFilterCategory.notifier).update(category);
  }

  clear(): void {
    logger.debug("clearing");
    logRing.clear();
    this.#refresh();
  }

  pause(): void {
    logger.debug("pausing");
    this.state = { ...this.state, paused: true };
  }

  resume(): void {
    logger.debug("resuming");
    this.#refresh({ paused: false });
  }

  /** Whether anybody sees the list, which rests meanwhile. */
  setVisible(isVisible: boolean): void {
    if (isVisible === this.#isVisible) return;
    this.#isVisible = isVisible;
    if (isVisible && !this.state.paused) this.#refresh();
  }

  /** How many records are kept from now on. */
  async setCapacity(count: number): Promise<void> {
    logRing.capacity = count;
    this.#refresh();
    await this.ref.read(Preferences.logBufferSize.notifier).update(count);
  }

  #refresh(change: Partial<LogsOverviewState> = {}) {
    this.state = this.#view({ ...this.state, ...change });
  }

  #view(state: Omit<LogsOverviewState, "logs">): LogsOverviewState {
    this.#seenChanges = logRing.changes;
    return { ...state, logs: logRing.view(state.category, state.minLevel, state.text) };
  }
}

export const logsOverviewNotifierProvider = notifierProvider(() => new LogsOverviewNotifier(), { disposeDelay: 0 });
