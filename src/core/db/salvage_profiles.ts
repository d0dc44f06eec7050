import type { Database, SqlResult, SqlValue } from "../platform/database.ts";
import { schema } from "./schema.ts";

type Row = SqlResult["rows"][number];

const lowest = -(2n ** 63n);
const highest = 2n ** 63n - 1n;

/** The profiles that can still be read from a damaged or foreign file, with the columns that this app knows. */
export async function salvageProfiles(database: Database, path: string): Promise<Row[]> {
  const connection = await database.open(path, { readOnly: true });
  const readNext = async (after: SqlValue, before: SqlValue, order: "asc" | "desc") => {
    const sql = `select rowid as position, * from profile_entries where rowid > ? and rowid < ? order by rowid ${order} limit 1`;
    const [result] = await database.execute(connection, [{ sql, parameters: [after, before] }]);
    return result?.rows[0];
  };
  try {
    // A walk ends at the first damage: what lies behind it is reached from the other end.
    const first = await walk((last = lowest) => readNext(last, highest, "asc"));
    const reached = first.at(-1)?.position ?? lowest;
    const others = await walk((last = highest) => readNext(reached, last, "desc"));
    return [...first, ...others.reverse()].map(pickColumns);
  } finally {
    await database.close(connection);
  }
}

async function walk(readNext: (last?: SqlValue) => Promise<Row | undefined>): Promise<Row[]> {
  const rows: Row[] = [];
  try {
    for (let row = await readNext(); row; row = await readNext(row.position)) rows.push(row);
  } catch {}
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
