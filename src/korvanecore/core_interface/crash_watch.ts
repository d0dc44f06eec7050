import { Subject } from "rxjs";

/** Signals when the background core may have crashed or hung, so that the app looks for a crash report. */
export class CrashWatch {
  readonly suspicions = new Subject<void>();
  #startTimer: ReturnType<typeof setTimeout> | undefined;

  /** Schedules a check, because a core that crashes at its start does so within seconds. */
  runStarted(): void {
    this.runEnded();
    this.#startTimer = setTimeout(() => this.suspicions.next(), 20_000);
  }

  /** Cancels the check of the last start, which a stop or another start makes needless. */
  runEnded(): void {
    clearTimeout(this.#startTimer);
  }

  /** A core that is slow to stop may hang; one stop raises one suspicion at most. */
  async watchStop(stop: (suspect: () => void) => Promise<void>): Promise<void> {
    this.runEnded();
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
