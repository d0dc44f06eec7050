import type { Compilable } from "kysely";
import { concatMap, filter, type Observable, startWith } from "rxjs";
import type { Database } from "../platform/database.ts";
import { DbConnection } from "./db_connection.ts";
import { Queries } from "./queries.ts";
import { tablesOf } from "./tables_of_query.ts";

/** The app's database. It opens at its first statement. */
export class Db extends Queries {
  readonly path: string;
  readonly #connection: DbConnection;

  constructor(database: Database, path: string) {
    const connection = new DbConnection(database, path);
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

  /** The query's rows, and again after every committed change of a table that it reads. */
  watch<Row>(query: Compilable & { execute(): Promise<Row[]> }): Observable<Row[]> {
    const tables = tablesOf(query.compile());
    return this.#connection.changes.pipe(
      filter((changed) => changed.some((table) => tables.has(table))),
      startWith(null),
      concatMap(() => query.execute()),
    );
  }

  close(): Promise<void> {
    return this.#connection.close();
  }
}
