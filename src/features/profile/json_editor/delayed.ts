/** Of actions that follow one another quickly only the last one runs, once nothing has come for a while. */
export class Delayed {
  readonly #delay: number;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #action: (() => void) | undefined;

  constructor(delay: number) {
    this.#delay = delay;
  }

  start(action: () => void): void {
    clearTimeout(this.#timer);
    this.#action = action;
    this.#timer = setTimeout(() => this.runNow(), this.#delay);
  }

  /** Doesn't wait any longer, if something waits. */
  runNow(): void {
    const action = this.#action;
    this.cancel();
    action?.();
  }

  cancel(): void {
    clearTimeout(this.#timer);
    this.#action = undefined;
  }
}
