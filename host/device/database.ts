/*
 * Runs SQLite connections in worker threads and hands the page a number for each. A number leads
 * through the map to a Connection, which posts lists of statements to its thread and pairs each
 * message that comes back with the oldest waiting request. The thread's first message answers no
 * posted request but tells whether the file could be opened, so the constructor queues a waiter
 * for it before anything can be asked.
 */
import { join } from "node:path";
import { Worker } from "node:worker_threads";
import type { Database, SqlResult, SqlStatement } from "../../src/core/platform/database.ts";
import { PlatformError } from "../../src/core/platform/platform_error.ts";
import type { AppFolders } from "./app_folders.ts";

/** The connections of one page, each with a thread of its own: a page that waits for a lock holds back no other. */
export class PageDatabase implements Database {
  readonly #folders: AppFolders;
  readonly #connections = new Map<number, Connection>();
  #lastNumber = 0;

  constructor(folders: AppFolders) {
    this.#folders = folders;
  }

  async open(path: string, options: { readOnly?: boolean } = {}) {
    const connection = new Connection(this.#folders.follow(path), options.readOnly ?? false);
    const number = ++this.#lastNumber;
    // Registered before the file is open, so that closeAll also ends a connection that is still
    // opening.
    this.#connections.set(number, connection);
    try {
      await connection.opened;
      return number;
    } catch (error) {
      // A thread that couldn't open its file still listens for messages, so it has to be closed
      // before the error goes on.
      await this.close(number);
      throw error;
    }
  }

  async execute(number: number, statements: readonly SqlStatement[]) {
    const connection = this.#connections.get(number);
    if (!connection) throw new PlatformError("closed", `there is no open connection ${number}`);
    return connection.execute(statements);
  }

  async close(number: number) {
    const connection = this.#connections.get(number);
    // Taken out before the wait: statements that come during the closing are refused as "closed",
    // and a second close finds nothing to do.
    this.#connections.delete(number);
    await connection?.close();
  }

  async closeAll() {
    await Promise.all([...this.#connections.keys()].map((number) => this.close(number)));
  }
}

interface Waiting {
  resolve(result: unknown): void;
  reject(error: Error): void;
}

class Connection {
  readonly opened: Promise<unknown>;
  readonly #worker: Worker;
  readonly #ended: Promise<unknown>;
  readonly #waiting: Waiting[] = []; // the thread answers in the order of the requests

  constructor(path: string, readOnly: boolean) {
    this.#worker = new Worker(join(import.meta.dirname, "database_worker.mjs"), {
      workerData: { path, readOnly },
      execArgv: [], // The host's own options would load the TypeScript compiler here too.
    });
    this.#worker.on("message", ({ result, error }) => {
      const request = this.#waiting.shift();
      if (error) request?.reject(new PlatformError(error.code, error.message));
      else request?.resolve(result);
    });
    this.#worker.on("error", (error) => this.#fail(error));
    this.#ended = new Promise((resolve) => this.#worker.once("exit", resolve));
    // After an "error" event the queue is already empty, so this reaches only requests left over
    // when the thread ends without one.
    this.#ended.then(() => this.#fail(new PlatformError("closed", "the connection was closed")));
    this.opened = this.#answer();
  }

  execute(statements: readonly SqlStatement[]) {
    // Posting and queueing happen in one synchronous step, which keeps the queue in the order of
    // the posts.
    this.#worker.postMessage(statements);
    return this.#answer() as Promise<SqlResult[]>;
  }

  async close() {
    // This waits its turn behind statements already posted, so they are answered first. It gets no
    // answer itself; the thread's exit ends the wait.
    this.#worker.postMessage("close");
    await this.#ended;
  }

  #fail(error: Error) {
    for (const request of this.#waiting.splice(0)) request.reject(error);
  }

  #answer() {
    return new Promise<unknown>((resolve, reject) => this.#waiting.push({ resolve, reject }));
  }
}
