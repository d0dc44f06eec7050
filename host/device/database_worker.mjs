// JavaScript, since a worker that has to load a TypeScript compiler first starts four times slower.
import { parentPort, workerData } from "node:worker_threads";
import Sqlite from "better-sqlite3";

/** @import { SqlStatement, SqlValue } from "../../src/core/platform/database.ts" */

const port = /** @type {import("node:worker_threads").MessagePort} */ (parentPort);
const { path, readOnly } = /** @type {{ path: string, readOnly: boolean }} */ (workerData);

/** @type {Sqlite.Database | undefined} */
let database;

answer(() => {
  database = new Sqlite(path, { readonly: readOnly, fileMustExist: readOnly });
  if (!readOnly) database.pragma("journal_mode = WAL");
});
port.on("message", (/** @type {SqlStatement[] | "close"} */ request) => {
  if (request !== "close") return answer(() => request.map(run));
  database?.close();
  port.close();
});

/** @param {() => unknown} work */
function answer(work) {
  try {
    port.postMessage({ result: work() });
  } catch (error) {
    const { code = "other", message } = /** @type {Error & { code?: string }} */ (error);
    port.postMessage({ error: { code, message } });
  }
}

/** @param {SqlStatement} statement */
function run({ sql, parameters }) {
  if (opensAnotherFile(sql)) throw new Error("a connection keeps to its own file");
  const statement = /** @type {Sqlite.Database} */ (database).prepare(sql).safeIntegers();
  if (!statement.reader) return { rows: [], changes: statement.run(...parameters).changes };
  const rows = /** @type {Record<string, SqlValue>[]} */ (statement.all(...parameters));
  for (const row of rows) {
    for (const column in row) {
      const value = row[column];
      if (typeof value === "bigint" && Number.isSafeInteger(Number(value))) row[column] = Number(value);
    }
  }
  return { rows, changes: statement.readonly ? 0 : rows.length };
}

/** @param {string} sql */
function opensAnotherFile(sql) {
  const withoutComments = sql.replace(/--.*|\/\*[\s\S]*?\*\//g, " ");
  return /^[\s;]*(attach|vacuum\b.*\binto)\b/is.test(withoutComments);
}
