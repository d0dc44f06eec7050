import type { Database, SqlResult, SqlValue } from "../platform/database.ts";
import { schema } from "./schema.ts";
import { isStorageError } from "./storage_error.ts";

type Row = SqlResult["rows"][number];

/** Where the end of the table is damaged, nothing tells how many rows there were. */
const mostMisses = 1000;

/** The profiles that can still be read from a damaged or foreign file, with the columns that this app knows. */
export async function salvageProfiles(database: Database, path: string): Promise<Row[]> {
  const connection = await database.open(path, { readOnly: true });
  const select = async (clause: string, ...parameters: SqlValue[]) => {
    const sql = `select rowid as position, * from profile_entries ${clause}`;
    const [result] = await database.execute(connection, [{ sql, parameters }]);
    return result?.rows[0];
  };
  try {
    await select("limit 0"); // fails at once where there is no such table
    // Counting gets past a damaged row and ends at a damaged page; seeking gets past that, unless a row id misleads it.
    const counted = await walk((index) => select("limit 1 offset ?", index));
    const sought = await walk((index) => select("where rowid >= ? order by rowid limit 1", index));
    const byId = new Map([...counted, ...sought].map((row) => [row.id, row]));
    return [...byId.values()].map(pickColumns);
  } finally {
    await database.close(connection);
  }
}

/** Asks for each row by itself, so that a damaged one costs no other. */
async function walk(readAt: (index: bigint) => Promise<Row | undefined>): Promise<Row[]> {
  const rows: Row[] = [];
  for (let index = 0n, misses = 0; misses < mostMisses; index++, misses++) {
    try {
      const row = await readAt(index);
      if (!row) break;
      if (row.position === rows.at(-1)?.position) continue;
      rows.push(row);
      misses = 0;
    } catch (error) {
      if (isStorageError(error)) throw error;
    }
  }
  return rows;
}

/** A value of another type than its column's is left out, so that the column's default stands in. */
function pickColumns(row: Row): Row {
  const columns = Object.entries(schema.profile_entries.columns).filter(([name, declaration]) => {
    const type = typeof row[name];
    return declaration.startsWith("text") ? type === "string" : type === "number" || type === "bigint";
  });
  return Object.fromEntries(columns.map(([name]) => [name, row[name] as SqlValue]));
}
