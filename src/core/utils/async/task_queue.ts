/** Runs tasks one after another, in the order of the calls; one that fails doesn't stop the next. */
export class TaskQueue {
  #last: Promise<unknown> = Promise.resolve();
  #waiting = 0;

  /** Whether a task has not ended yet. */
  get isBusy(): boolean {
    return this.#waiting > 0;
  }

  run<T>(task: () => T | Promise<T>): Promise<T> {
    this.#waiting++;
    const result = this.#last.then(task).finally(() => this.#waiting--);
    this.#last = result.catch(() => undefined);
    return result;
  }
}
