import type { Compilable } from "kysely";
import { concatMap, filter, merge, type Observable, retry, startWith, throwError, timer } from "rxjs";
import { infraLogger } from "../logger/logger.ts";
import type { Database } from "../platform/database.ts";
import { DbConnection } from "./db_connection.ts";
import { Queries } from "./queries.ts";
import type { AppLists } from "./schema.ts";
import { isStorageError } from "./storage_error.ts";
import { tablesOf } from "./tables_of_query.ts";

const logger = infraLogger("Db");

const longestPause = 10_000;

/** The app's database. It opens at its first statement. */
export class Db extends Queries {
  readonly path: string;
  readonly #connection: DbConnection;

  /** A new or older file takes the app lists over. */
  constructor(database: Database, path: string, appLists?: AppLists) {
    const connection = new DbConnection(database, path, appLists);
    super(connection.execute);
    this.path = path;
    this.#connection = connection;
  }

  /** For who wants to know early whether it can be opened. */
  async open(): Promise<void> {
    await this.#connection.open();
  }

  /** All or nothing. Other statements wait until the work is done, so it has to use the queries that it is given. */
  transaction<T>(work: (queries: Queries) => Promise<T>): Promise<T> {
    return this.#connection.transaction((execute) => work(new Queries(execute)));
  }

  /**
   * The query's rows, and again after every committed change of a table that it reads. While the device fails, the last
   * rows stand, and it is asked again; only a damaged database ends the stream.
   */
  watch<Row>(query: Compilable & { execute(): Promise<Row[]> }): Observable<Row[]> {
    const tables = tablesOf(query.compile());
    return this.#connection.changes.pipe(
      filter((changed) => changed.some((table) => tables.has(table))),
      startWith(null),
      concatMap(() => query.execute()),
      retry({
        resetOnSuccess: true,
        delay: (error, count) => {
          if (!isStorageError(error)) return throwError(() => error);
          if (count === 1) logger.warning("error reading the database, trying again", error);
          // A change is a sign that it works again.
          return merge(timer(Math.min(100 * 2 ** (count - 1), longestPause)), this.#connection.changes);
        },
      }),
    );
  }

  close(): Promise<void> {
    return this.#connection.close();
  }
}
