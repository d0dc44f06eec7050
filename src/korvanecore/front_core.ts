import { Code, ConnectError } from "@connectrpc/connect";
import { BehaviorSubject, distinctUntilChanged, filter, firstValueFrom, fromEvent, map, merge, NEVER } from "rxjs";
import { infraLogger } from "../core/logger/logger.ts";
import { inTime } from "../core/utils/in_time.ts";
import { failure, type Result, success } from "../core/utils/result.ts";
import { TaskQueue } from "../core/utils/task_queue.ts";
import type { CoreClient } from "./core_interface/core_interface.ts";
import type { CoreInterfaceMobile } from "./core_interface/core_interface_mobile.ts";
import { errorText } from "./rpc_texts.ts";

const logger = infraLogger("FrontCore");

/**
 * The front core works while the app is in sight. Set-up, close and ordinary calls run one after another. Transfers,
 * which may take long, run beside them, and a close waits for their end.
 */
export class FrontCore {
  readonly #core: CoreInterfaceMobile;
  readonly #queue = new TaskQueue();
  /** The error is that of the last set-up. */
  readonly #state = new BehaviorSubject<"closed" | "open" | ConnectError>("closed");
  #transfers = 0;
  #shallClose = false;

  readonly isOpen = this.#state.pipe(
    map((state) => state === "open"),
    distinctUntilChanged(),
  );

  constructor(core: CoreInterfaceMobile) {
    this.#core = core;
  }

  setup(): Promise<Result<void, string>> {
    return this.#queue.run(async () => {
      const stayedOpen = this.#shallClose;
      this.#shallClose = false;
      if (stayedOpen) return success();
      try {
        await inTime(this.#open(), 30_000, "the core took too long to be set up");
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
      this.#shallClose = this.#state.value === "open";
      return this.#closeIfIdle();
    });
  }

  /** One call, or several that belong together, when it is their turn and the front is open. */
  async call<T>(ask: (core: CoreClient) => Promise<T>): Promise<T> {
    for (;;) {
      await this.#settled(); // not in the queue: it would hold up the set-up that it waits for
      const turn = await this.#queue.run(async () =>
        this.#state.value === "open" ? { answer: await ask(this.#core.fgClient) } : undefined,
      );
      if (turn) return turn.answer;
    }
  }

  /** For a transfer: waits for the front and keeps it open until the returned function is called. */
  async hold(cancel?: AbortSignal): Promise<() => void> {
    while (this.#state.value !== "open") await this.#settled(cancel);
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
    if (!this.#shallClose || this.#transfers > 0) return;
    this.#shallClose = false;
    this.#state.next("closed");
    try {
      await this.#core.fgClient.close({}, { timeoutMs: 1000 });
    } catch (error) {
      logger.debug(`closing the front core failed: ${errorText(error)}`);
    }
  }

  /** Waits while the front is closed; a failed set-up fails who waits for it. */
  async #settled(cancel?: AbortSignal) {
    const giveUp = () => new ConnectError("cancelled while waiting for the core", Code.Canceled);
    if (cancel?.aborted) throw giveUp();
    const cancelled = cancel ? fromEvent(cancel, "abort").pipe(map(giveUp)) : NEVER;
    const settled = this.#state.pipe(filter((state) => state !== "closed"));
    const state = await firstValueFrom(merge(settled, cancelled));
    if (state instanceof ConnectError) throw state;
  }
}
