/*
 * Joins Kysely's query builder to an `Execute` function, which decides whether statements go
 * through the queue or into a running transaction. A single query passes through Kysely's executor
 * and comes back as rows; a batch is compiled here and sent without it.
 */
import {
  CamelCasePlugin,
  type Compilable,
  type CompiledQuery,
  DefaultQueryExecutor,
  QueryCreator,
  SqliteAdapter,
  SqliteQueryCompiler,
} from "kysely";
import type { Execute } from "./db_connection.ts";
import { readRow } from "./sql_values.ts";
import type { Tables } from "./tables.ts";

/** Typed statements; every value travels as a parameter. */
export class Queries extends QueryCreator<Tables> {
  readonly #execute: Execute;

  constructor(execute: Execute) {
    // Closes over the parameter, because `this` can't be used before `super`.
    const connection = {
      async executeQuery<R>(query: CompiledQuery) {
        const [result] = await execute([query]);
        // Values are converted before the plugin renames the columns, so `readRow` still sees
        // names like `last_update`.
        return { rows: result?.rows.map(readRow) as R[], numAffectedRows: BigInt(result?.changes ?? 0) };
      },
      streamQuery() {
        throw new Error("rows come all at once");
      },
    };
    const provider = { provideConnection: <T>(use: (to: typeof connection) => Promise<T>) => use(connection) };
    const plugins = [new CamelCasePlugin()];
    super({
      executor: new DefaultQueryExecutor(new SqliteQueryCompiler(), new SqliteAdapter(), provider, plugins),
    });
    this.#execute = execute;
  }

  /** Many statements in one message, all or nothing. */
  async batch(statements: readonly Compilable[]): Promise<void> {
    // An empty batch sends nothing, not even an empty transaction.
    if (statements.length > 0) await this.#execute(statements.map((statement) => statement.compile()));
  }
}
