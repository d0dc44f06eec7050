import { Code, ConnectError } from "@connectrpc/connect";
import { BehaviorSubject, distinctUntilChanged, filter, firstValueFrom, fromEvent, map, merge, NEVER } from "rxjs";
import { infraLogger } from "../core/logger/logger.ts";
import { TaskQueue } from "../core/utils/async/task_queue.ts";
import { withTimeout } from "../core/utils/async/with_timeout.ts";
import { failure, type Result, success } from "../core/utils/result.ts";
import type { CoreClient } from "./core_interface/core_interface.ts";
import type { CoreInterfaceMobile } from "./core_interface/core_interface_mobile.ts";
import { errorText } from "./rpc_texts.ts";

const logger = infraLogger("FrontCore");

/**
 * Manages the front core, which runs while the app is in the foreground. Set-up, close and ordinary calls share one
 * queue. Transfers, which may take long, run outside it, and a close is put off until they have ended.
 */
export class FrontCore {
  readonly #core: CoreInterfaceMobile;
  readonly #queue = new TaskQueue();
  /** The state is an error when the last set-up has failed. */
  readonly #state = new BehaviorSubject<"closed" | "open" | ConnectError>("closed");
  #transfers = 0;
  #isClosePending = false;

  readonly isOpen = this.#state.pipe(
    map((state) => state === "open"),
    distinctUntilChanged(),
  );

  constructor(core: CoreInterfaceMobile) {
    this.#core = core;
  }

  setup(): Promise<Result<void, string>> {
    return this.#queue.run(async () => {
      const stayedOpen = this.#isClosePending;
      this.#isClosePending = false;
      if (stayedOpen) return success();
      try {
        await withTimeout(this.#open(), 30_000, "the core took too long to be set up");
        this.#state.next("open");
        return success();
      } catch (error) {
        const text = errorText(error);
        this.#state.next(new ConnectError(text, Code.Unavailable));
        return failure(text);
      }
    });
  }

  close(): Promise<void> {
    return this.#queue.run(() => {
      this.#isClosePending = this.#state.value === "open";
      return this.#closeIfIdle();
    });
  }

  /** Queues one call, or several that belong together, to run when the front core is open. */
  async call<T>(send: (core: CoreClient) => Promise<T>): Promise<T> {
    for (;;) {
      await this.#waitForSetup(); // waiting inside the queue would block the set-up, which is queued too
      const turn = await this.#queue.run(async () =>
        this.#state.value === "open" ? { answer: await send(this.#core.fgClient) } : undefined,
      );
      if (turn) return turn.answer;
    }
  }

  /** Waits for the front core and keeps it open for a transfer, until the returned function is called. */
  async hold(cancel?: AbortSignal): Promise<() => void> {
    while (this.#state.value !== "open") await this.#waitForSetup(cancel);
    this.#transfers++;
    return () => {
      this.#transfers--;
      void this.#queue.run(() => this.#closeIfIdle());
    };
  }

  async #open() {
    if (await this.#core.isFrontAlive()) return;
    this.#state.next("closed");
    await this.#core.startFront();
  }

  async #closeIfIdle() {
    if (!this.#isClosePending || this.#transfers > 0) return;
    this.#isClosePending = false;
    this.#state.next("closed");
    try {
      await this.#core.fgClient.close({}, { timeoutMs: 1000 });
    } catch (error) {
      logger.debug(`closing the front core failed: ${errorText(error)}`);
    }
  }

  /** Waits while the front core is closed. It throws if the set-up has failed or `cancel` is aborted. */
  async #waitForSetup(cancel?: AbortSignal) {
    const cancelError = () => new ConnectError("cancelled while waiting for the core", Code.Canceled);
    if (cancel?.aborted) throw cancelError();
    const cancelled = cancel ? fromEvent(cancel, "abort").pipe(map(cancelError)) : NEVER;
    const settled = this.#state.pipe(filter((state) => state !== "closed"));
    const state = await firstValueFrom(merge(settled, cancelled));
    if (state instanceof ConnectError) throw state;
  }
}
