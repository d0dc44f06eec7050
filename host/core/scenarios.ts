import { BehaviorSubject } from "rxjs";

/** The ways in which the stand-in core misbehaves on request, and how fast its time runs. */
export class Scenarios {
  readonly active = new BehaviorSubject<ReadonlySet<string>>(new Set());
  /** Every wait of the core is divided by it. */
  speed = 1;

  has(name: string) {
    return this.active.value.has(name);
  }

  /** Waits for that many of the core's own milliseconds. */
  wait(milliseconds: number, signal?: AbortSignal) {
    return new Promise<void>((resolve) => {
      const timer = setTimeout(resolve, milliseconds / this.speed);
      signal?.addEventListener("abort", () => {
        clearTimeout(timer);
        resolve();
      });
    });
  }
}
