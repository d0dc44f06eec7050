import { BehaviorSubject } from "rxjs";

/** Milliseconds between two ticks, fastest first. */
const intervals = [33, 50, 66, 100] as const;
const settlingTime = 3000;

/** Finds how often the device can draw ambient motion: slower at once when frames cost much, faster only after a while. */
export class FrameLoad {
  /** Milliseconds between two ticks. */
  readonly interval = new BehaviorSubject<number>(intervals[0]);
  #level = 0;
  #average = 0;
  #cheapSince: number | null = null;

  /** What one frame took, and when it was done, both in milliseconds. */
  add(cost: number, now: number): void {
    this.#average = this.#average === 0 ? cost : this.#average + (cost - this.#average) * 0.15;
    const slower = intervals[this.#level + 1];
    const faster = intervals[this.#level - 1];
    if (slower && this.#average > 0.6 * this.interval.value) {
      this.#change(this.#level + 1, slower);
    } else if (faster && this.#average < 0.3 * faster) {
      this.#cheapSince ??= now;
      if (now - this.#cheapSince >= settlingTime) this.#change(this.#level - 1, faster);
    } else {
      this.#cheapSince = null;
    }
  }

  #change(level: number, interval: number) {
    this.#level = level;
    this.#cheapSince = null;
    this.interval.next(interval);
  }
}
