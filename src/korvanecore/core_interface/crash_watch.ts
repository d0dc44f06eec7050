import { Subject } from "rxjs";

/** Suspects the background core of having crashed or hung, so that somebody looks for what it left behind. */
export class CrashWatch {
  readonly suspicions = new Subject<void>();
  #afterStart: ReturnType<typeof setTimeout> | undefined;

  /** A core that falls over at its start does so within seconds. */
  runStarted(): void {
    this.runEnds();
    this.#afterStart = setTimeout(() => this.suspicions.next(), 20_000);
  }

  /** With a stop or another start, the last one needs no look any more. */
  runEnds(): void {
    clearTimeout(this.#afterStart);
  }

  /** A core that is slow to stop may hang; one stop raises one suspicion at most. */
  async watchStop(stop: (suspect: () => void) => Promise<void>): Promise<void> {
    this.runEnds();
    const begin = performance.now();
    let isSuspected = false;
    const suspect = () => {
      if (!isSuspected) this.suspicions.next();
      isSuspected = true;
    };
    const timer = setTimeout(suspect, 8000);
    try {
      await stop(suspect);
    } finally {
      clearTimeout(timer);
      if (performance.now() - begin >= 4000) suspect();
    }
  }
}
