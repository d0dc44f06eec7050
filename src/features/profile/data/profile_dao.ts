import { sql } from "kysely";
import { map, type Observable } from "rxjs";
import type { Db } from "../../../core/db/db.ts";
import { dbProvider } from "../../../core/db/db_provider.ts";
import type { Queries } from "../../../core/db/queries.ts";
import type { NewProfileEntry, ProfileEntriesCompanion, ProfileEntry } from "../../../core/db/tables.ts";
import { infraLogger } from "../../../core/logger/logger.ts";
import type { ProfilesSort, SortMode } from "../../../core/model/profiles_sort.ts";
import { provider } from "../../../core/state/provider.ts";

const logger = infraLogger("ProfileDao");

/** The table of profiles: at most one is active, and a new one gets a name of its own. */
export class ProfileDao {
  readonly #db: Db;

  constructor(db: Db) {
    this.#db = db;
  }

  /** With `yieldsToActive`, a row that would be active stays inactive beside one that is. */
  insert(row: NewProfileEntry, { yieldsToActive = false } = {}): Promise<void> {
    return this.#db.transaction(async (queries) => {
      const active = row.active && !(yieldsToActive && (await hasActive(queries)));
      if (active) await deactivateAll(queries);
      const name = await freeName(queries, row.name);
      await queries
        .insertInto("profileEntries")
        .values({ ...row, active, name })
        .execute();
    });
  }

  /** The columns to change may depend on the row as it is by then. Answers whether there still is one. */
  edit(
    id: string,
    patch: ProfileEntriesCompanion | ((row: ProfileEntry) => ProfileEntriesCompanion),
  ): Promise<boolean> {
    return this.#db.transaction(async (queries) => {
      const row = await selectById(queries, id);
      if (!row) {
        logger.info(`profile with id : [${id}] deleted`);
        return false;
      }
      const columns = typeof patch === "function" ? patch(row) : patch;
      if (columns.active) await deactivateAll(queries);
      const name = columns.name && (await nameAfterEdit(queries, row, columns.name));
      await queries
        .updateTable("profileEntries")
        .set({ ...columns, name })
        .where("id", "=", id)
        .execute();
      return true;
    });
  }

  /** Makes a profile the active one in place of another, unless that one no longer is. Answers whether it still exists. */
  replaceActive(active: string, id: string): Promise<boolean> {
    return this.#db.transaction(async (queries) => {
      if (!(await selectById(queries, id))) return false;
      if (!(await selectById(queries, active))?.active) return true;
      await deactivateAll(queries);
      await queries.updateTable("profileEntries").set({ active: true }).where("id", "=", id).execute();
      return true;
    });
  }

  getById(id: string): Promise<ProfileEntry | undefined> {
    return selectById(this.#db, id);
  }

  /** Of all rows, also of damaged ones. */
  async getIds(): Promise<readonly string[]> {
    return (await this.#db.selectFrom("profileEntries").select("id").execute()).map(({ id }) => id);
  }

  /** Every row with this link, in whatever letter case. */
  getByUrl(url: string): Promise<ProfileEntry[]> {
    return this.#db.selectFrom("profileEntries").selectAll().where(sql<boolean>`url = ${url} collate nocase`).execute();
  }

  watchActiveProfile(): Observable<ProfileEntry | null> {
    const query = this.#db.selectFrom("profileEntries").selectAll().where("active", "=", true).limit(1);
    return this.#db.watch(query).pipe(map(([row]) => row ?? null));
  }

  /** The active profile first, then the pinned ones. */
  watchAll(sort: ProfilesSort, mode: SortMode): Observable<ProfileEntry[]> {
    const query = this.#db.selectFrom("profileEntries").selectAll().orderBy("active", "desc").orderBy("pinned", "desc");
    if (sort === "manual") {
      return this.#db.watch(
        query.orderBy("sortIndex", (order) => order.asc().nullsLast()).orderBy("lastUpdate", "desc"),
      );
    }
    // What has no traffic or no time left comes last.
    const isUsable = sql`
      ifnull((download + upload) / total < 1, true) and not ifnull(expire <= ${Date.now()}, false)`;
    return this.#db.watch(query.orderBy(isUsable, "desc").orderBy(sort, mode === "ascending" ? "asc" : "desc"));
  }

  /** What changes with the content of a profile; none when there is no such profile. */
  watchSource(id: string): Observable<Pick<ProfileEntry, "lastUpdate" | "url"> | null> {
    const query = this.#db.selectFrom("profileEntries").select(["lastUpdate", "url"]).where("id", "=", id);
    return this.#db.watch(query).pipe(map(([row]) => row ?? null));
  }

  watchProfilesCount(): Observable<number> {
    const query = this.#db.selectFrom("profileEntries").select(({ fn }) => fn.countAll<number>().as("count"));
    return this.#db.watch(query).pipe(map(([row]) => row?.count ?? 0));
  }

  /** Places in the user's own order, by id. */
  setSortIndexes(indexes: ReadonlyMap<string, number>): Promise<void> {
    const updates = [...indexes].map(([id, sortIndex]) =>
      this.#db.updateTable("profileEntries").set({ sortIndex }).where("id", "=", id),
    );
    return this.#db.batch(updates);
  }

  /** The first of the others takes the place of the active one. */
  deleteById(id: string): Promise<void> {
    return this.#db.transaction(async (queries) => {
      const row = await selectById(queries, id);
      await queries.deleteFrom("profileEntries").where("id", "=", id).execute();
      if (!row?.active) return;
      await queries
        .updateTable("profileEntries")
        .set({ active: true })
        .where(sql<boolean>`rowid = (select min(rowid) from profile_entries)`)
        .execute();
    });
  }
}

const selectById = (queries: Queries, id: string) =>
  queries.selectFrom("profileEntries").selectAll().where("id", "=", id).executeTakeFirst();

const hasActive = async (queries: Queries) =>
  (await queries.selectFrom("profileEntries").select("id").where("active", "=", true).execute()).length > 0;

const deactivateAll = (queries: Queries) =>
  queries.updateTable("profileEntries").set({ active: false }).where("active", "=", true).execute();

/** "Work" for "Work (2)". */
const withoutNumber = (name: string) => name.replace(/(?<=.) \(\d+\)$/s, "");

/** The name itself, or the first free one of "Work", "Work (2)", "Work (3)". */
async function freeName(queries: Queries, name: string): Promise<string> {
  const base = withoutNumber(name);
  const rows = await queries
    .selectFrom("profileEntries")
    .select("name")
    .where(sql<boolean>`substr(name, 1, length(${base})) = ${base}`)
    .execute();
  const taken = new Set(rows.map((row) => row.name));
  if (!taken.has(name)) return name;
  let free = base;
  for (let number = 2; taken.has(free); number++) free = `${base} (${number})`;
  return free;
}

/** A subscription's own name does not take away the number that tells two profiles apart. */
async function nameAfterEdit(queries: Queries, row: ProfileEntry, name: string): Promise<string> {
  if (name === row.name || name !== withoutNumber(row.name)) return name;
  const others = await queries.selectFrom("profileEntries").select("id").where("name", "=", name).execute();
  return others.length > 0 ? row.name : name;
}

export const profileDataSourceProvider = provider((ref) => new ProfileDao(ref.watch(dbProvider)));
