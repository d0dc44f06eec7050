/*
 * Translates values on their way into SQLite and back. Parameters are converted by their
 * JavaScript type, results by their column's name, so a new boolean or date column needs an entry
 * in `readers`.
 */
import type { CompiledQuery } from "kysely";
import type { SqlResult, SqlStatement, SqlValue } from "../platform/database.ts";

export function toSqlStatement({ sql, parameters }: CompiledQuery): SqlStatement {
  return { sql, parameters: parameters.map(toSqlValue) };
}

function toSqlValue(value: unknown): SqlValue {
  // True becomes 1 and false 0; a date becomes its milliseconds.
  if (typeof value === "boolean") return Number(value);
  return value instanceof Date ? value.getTime() : (value as SqlValue);
}

const toDate = (value: SqlValue) => new Date(Number(value));

/** SQLite has neither truth values nor dates; the column's name tells. */
const readers: Readonly<Record<string, (value: SqlValue) => unknown>> = {
  active: Boolean,
  pinned: Boolean,
  last_update: toDate,
  expire: toDate,
};

export function readRow(row: SqlResult["rows"][number]): Record<string, unknown> {
  const read: Record<string, unknown> = {};
  for (const column in row) read[column] = readValue(column, row[column] as SqlValue); // lists have many rows
  return read;
}

function readValue(column: string, value: SqlValue) {
  // Comes before the readers, which would turn null into false or into the date of 1970.
  if (value === null) return null;
  const read = readers[column];
  if (read) return read(value);
  // Large integers are exact up to 2 ** 53 - 1.
  return typeof value === "bigint" ? Number(value) : value;
}
