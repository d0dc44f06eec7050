/*
 * Owns one connection to a database file and puts all work on it in a queue. A statement, batch or
 * transaction is one task there: it opens the file if need be, sends its statements, and after
 * success announces the changed tables to watchers. Within a task, statements go out directly,
 * since queueing them again would make the task wait for itself.
 */
import type { CompiledQuery } from "kysely";
import { Subject } from "rxjs";
import type { Database, SqlResult, SqlStatement } from "../platform/database.ts";
import { TaskQueue } from "../utils/async/task_queue.ts";
import { type AppLists, prepareSchema } from "./schema.ts";
import { toSqlStatement } from "./sql_values.ts";
import { changedBy } from "./tables_of_query.ts";

export type Execute = (queries: readonly CompiledQuery[]) => Promise<readonly SqlResult[]>;

/** The way to the database file, for one statement, batch or transaction at a time. */
export class DbConnection {
  /** Whenever a change is committed, the tables that it touched. */
  readonly changes = new Subject<readonly string[]>();
  readonly #database: Database;
  readonly #path: string;
  readonly #appLists: AppLists;
  readonly #queue = new TaskQueue();
  #opened: Promise<number> | undefined;

  constructor(database: Database, path: string, appLists: AppLists = async () => ({})) {
    this.#database = database;
    this.#path = path;
    this.#appLists = appLists;
  }

  /** One that fails may be tried again. */
  open(): Promise<number> {
    // Callers that come while the file is being opened share one promise; a failure clears it, so
    // the next caller starts afresh.
    this.#opened ??= this.#open().catch((error) => {
      this.#opened = undefined;
      throw error;
    });
    return this.#opened;
  }

  /** Several queries are carried out all or not at all. */
  execute: Execute = (queries) =>
    this.#queue.run(async () => {
      const statements = queries.map(toSqlStatement);
      const results =
        statements.length === 1
          ? await this.#send(statements)
          : await this.#send([begin, ...statements, commit]).catch(this.#rollBack);
      // Reached after success alone, as the rollback throws again. Watchers are told while this
      // task still runs, so their reads line up behind it.
      this.#announce(queries);
      return results;
    });

  transaction<T>(work: (execute: Execute) => Promise<T>): Promise<T> {
    return this.#queue.run(async () => {
      const done: CompiledQuery[] = [];
      let isOver = false;
      const execute: Execute = async (queries) => {
        // Work may leave a query behind that it didn't await. Sent after the end, it would run
        // outside the transaction.
        if (isOver) throw new Error("the transaction is over");
        done.push(...queries);
        return this.#send(queries.map(toSqlStatement));
      };
      // Stands before the `try`: if it fails, there is nothing to roll back.
      await this.#send([begin]);
      try {
        const result = await work(execute);
        // Set before the commit is sent, so that no late query slips in behind it. A commit that
        // fails is rolled back like failed work.
        isOver = true;
        await this.#send([commit]);
        this.#announce(done);
        return result;
      } catch (error) {
        isOver = true;
        return this.#rollBack(error);
      }
    });
  }

  async close(): Promise<void> {
    // A file that was never opened, or failed to open, needs no closing here; `#open` closes after
    // its own failure.
    const number = await this.#opened?.catch(() => undefined);
    if (number !== undefined) await this.#database.close(number);
  }

  async #open() {
    const number = await this.#database.open(this.#path);
    try {
      // Uses the number directly, because `#send` would wait for the opening that is still going
      // on here.
      await prepareSchema(
        (...statements) => this.#database.execute(number, statements.map(asStatement)),
        this.#appLists,
      );
      return number;
    } catch (error) {
      await this.#database.close(number);
      throw error;
    }
  }

  async #send(statements: readonly SqlStatement[]) {
    return this.#database.execute(await this.open(), statements);
  }

  /**
   * An arrow function, since it is handed to `catch` by itself and still needs `this`.
   */
  #rollBack = async (error: unknown): Promise<never> => {
    await this.#send([rollback]).catch(() => {}); // after some errors SQLite has done so already
    throw error;
  };

  #announce(queries: readonly CompiledQuery[]) {
    // Reads add no table, so they announce nothing. A table may be listed twice.
    const tables = queries.flatMap((query) => [...changedBy(query)]);
    if (tables.length > 0) this.changes.next(tables);
  }
}

const plain = (sql: string): SqlStatement => ({ sql, parameters: [] });
const asStatement = (statement: string | SqlStatement) =>
  typeof statement === "string" ? plain(statement) : statement;
/**
 * Takes the write lock at once, so a transaction that reads first can't fail later when it turns
 * to writing.
 */
const begin = plain("begin immediate");
const commit = plain("commit");
const rollback = plain("rollback");
