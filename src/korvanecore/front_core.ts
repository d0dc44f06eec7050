import { Code, ConnectError } from "@connectrpc/connect";
import { BehaviorSubject, distinctUntilChanged, filter, firstValueFrom, fromEvent, map, merge, NEVER } from "rxjs";
import { infraLogger } from "../core/logger/logger.ts";
import { TaskQueue } from "../core/utils/async/task_queue.ts";
import { withTimeout } from "../core/utils/async/with_timeout.ts";
import { failure, type Result, success } from "../core/utils/result.ts";
import type { SingboxConfigOption } from "../singbox/model/singbox_config_option.ts";
import { changeSettings } from "./change_settings.ts";
import type { CoreClient } from "./core_interface/core_interface.ts";
import type { CoreInterfaceMobile } from "./core_interface/core_interface_mobile.ts";
import { errorText } from "./rpc_texts.ts";

const logger = infraLogger("FrontCore");

/**
 * Manages the front core, which runs while the app is in the foreground. Set-up, close and ordinary calls share one
 * queue. Transfers run outside it, and a close is put off until they have ended.
 */
export class FrontCore {
  readonly #core: CoreInterfaceMobile;
  readonly #queue = new TaskQueue();
  /** The state is an error when the last set-up has failed. */
  readonly #state = new BehaviorSubject<"closed" | "open" | ConnectError>("closed");
  #transfers = 0;
  #isClosePending = false;
  #prepared: Promise<Result<void, string>> | undefined;
  /** The latest options, for a front core that is opened later. */
  #options: SingboxConfigOption | undefined;

  readonly isOpen = this.#state.pipe(
    map((state) => state === "open"),
    distinctUntilChanged(),
  );

  constructor(core: CoreInterfaceMobile) {
    this.#core = core;
  }

  /** Whether the last set-up has failed, or fails if it is still going on. Calls fail, too, until there is another one. */
  async hasFailed(): Promise<boolean> {
    return this.#state.value !== "open" && this.#queue.run(() => this.#state.value instanceof ConnectError);
  }

  /** Begins the set-up early. The next call of `setup` takes its result. */
  prepare(): void {
    this.#prepared = this.#setUp();
  }

  setup(): Promise<Result<void, string>> {
    const result = this.#prepared ?? this.#setUp();
    this.#prepared = undefined;
    return result;
  }

  #setUp(): Promise<Result<void, string>> {
    return this.#queue.run(async () => {
      const stayedOpen = this.#isClosePending && this.#state.value === "open";
      this.#isClosePending = false;
      if (stayedOpen) return success();
      try {
        await withTimeout(this.#open(), 30_000, "the core took too long to be set up");
        const wasOpen = this.#state.value === "open";
        this.#state.next("open");
        if (!wasOpen) await this.#giveOptions();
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

  /**
   * Asks the front core to use the options. If it is closed, busy or doesn't answer, that succeeds, and it gets them later:
   * neither a start nor a kill switch may wait for it.
   */
  async changeOptions(options: SingboxConfigOption): Promise<Result<void, string>> {
    if (!this.#core.isSetUp) await this.#waitForSetup();
    const isFree = this.#state.value === "open" && !this.#queue.isBusy;
    const asking = isFree ? this.#takeTurn((core) => changeSettings(core, options)) : undefined;
    const turn = asking && (await withTimeout(asking, 3000, "no answer").catch(() => undefined));
    if (turn && !turn.answer.ok) return turn.answer;
    this.#options = options;
    if (!turn) void this.#queue.run(() => (this.#state.value === "open" ? this.#giveOptions() : undefined));
    return success();
  }

  /** Queues one call, or several that belong together, to run when the front core is open. */
  async call<T>(send: (core: CoreClient) => Promise<T>): Promise<T> {
    for (;;) {
      await this.#waitForSetup(); // waiting inside the queue would block the set-up, which is queued too
      const turn = await this.#takeTurn(send);
      if (turn) return turn.answer;
    }
  }

  /** Sends a call beside the queue, for what may take long or can't wait for others that do. */
  async transfer<T>(send: (core: CoreClient) => Promise<T>, cancel?: AbortSignal): Promise<T> {
    const release = await this.hold(cancel);
    return send(this.#core.fgClient).finally(release);
  }

  /** Waits for the front core and keeps it open for a transfer, until the returned function is called. */
  async hold(cancel?: AbortSignal): Promise<() => void> {
    do {
      await this.#waitForSetup(cancel);
      await this.#reviveIfDead();
    } while (this.#state.value !== "open");
    this.#transfers++;
    return () => {
      this.#transfers--;
      void this.#queue.run(() => this.#closeIfIdle());
    };
  }

  /** Returns undefined, without a call, if the front core is not open when the turn comes. */
  #takeTurn<T>(send: (core: CoreClient) => Promise<T>): Promise<{ readonly answer: T } | undefined> {
    return this.#queue.run(async () => {
      await this.#reviveIfDead();
      return this.#state.value === "open" ? { answer: await send(this.#core.fgClient) } : undefined;
    });
  }

  /** Looks before every use, because a call that has failed may have been carried out and can't be repeated. */
  async #reviveIfDead() {
    if (this.#state.value !== "open" || (await this.#core.greetFront()) !== "gone") return;
    if (this.#state.value !== "open") return; // it was closed meanwhile
    this.#state.next("closed");
    if (!this.#isClosePending) void this.#setUp();
  }

  async #open() {
    if ((await this.#core.greetFront()) === "alive") return;
    this.#state.next("closed");
    await this.#core.startFront();
  }

  /** The front core works without the options too, so a refusal is only logged. */
  async #giveOptions() {
    const result = this.#options ? await changeSettings(this.#core.fgClient, this.#options) : success();
    if (!result.ok) logger.warning(`the front core refused the options: ${result.failure}`);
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
