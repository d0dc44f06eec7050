/** Drops what is called too soon after the last call that ran. */
export class Throttler {
  readonly #interval: number;
  #lastRun = Number.NEGATIVE_INFINITY;

  /** The interval is in milliseconds. */
  constructor(interval: number) {
    this.#interval = interval;
  }

  call(action: () => unknown): void {
    // Not the time of day, which the user may set back.
    const now = performance.now();
    if (now - this.#lastRun <= this.#interval) return;
    this.#lastRun = now;
    action();
  }
}
