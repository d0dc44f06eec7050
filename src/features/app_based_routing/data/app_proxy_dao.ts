import { type Compilable, sql } from "kysely";
import { map, type Observable, of } from "rxjs";
import type { Db } from "../../../core/db/db.ts";
import { dbProvider } from "../../../core/db/db_provider.ts";
import { type AppProxyEntry, PkgFlag } from "../../../core/db/tables.ts";
import { type AppProxyMode, appProxyModes } from "../../../core/model/app_proxy_mode.ts";
import { provider } from "../../../core/state/provider.ts";
import type { PerAppProxyBackup } from "../model/per_app_proxy_backup.ts";
import { flagsAfterTap, hasFlag } from "../model/pkg_flag.ts";

const { userSelection, forceDeselection, autoSelection } = PkgFlag;

/**
 * The table of selected apps, a list for each mode. Beside packages it holds patterns such as "org.example.*", which the
 * automatic selection brings along; they count for the installed apps that they match.
 */
export class AppProxyDao {
  readonly #db: Db;

  constructor(db: Db) {
    this.#db = db;
  }

  /** Those of the installed apps that are selected, by the user or automatically. */
  watchActivePackages(mode: AppProxyMode, installed: ReadonlySet<string>): Observable<string[]> {
    const rows = this.watchFilterForDisplay(mode, installed);
    return rows.pipe(
      map((rows) => rows.filter(({ flags }) => !hasFlag(flags, forceDeselection)).map(({ pkgName }) => pkgName)),
    );
  }

  /** All that is known of the installed apps. */
  watchFilterForDisplay(mode: AppProxyMode, installed: ReadonlySet<string>): Observable<AppProxyEntry[]> {
    if (installed.size === 0) return of([]);
    const query = this.#db.selectFrom("appProxyEntries").selectAll().where("mode", "=", mode);
    return this.#db.watch(query.where("pkgName", "in", [...installed]));
  }

  /** Selects what the patterns match among apps that were installed later. */
  matchAutoPatterns(installed: ReadonlySet<string>): Promise<void> {
    return this.#db.transaction(async (queries) => {
      const patterns = await queries
        .selectFrom("appProxyEntries")
        .selectAll()
        .where("pkgName", "like", "%.*")
        .execute();
      const matches = patterns
        .filter(({ flags }) => hasFlag(flags, autoSelection))
        .flatMap(({ mode, pkgName }) =>
          matchesOf(pkgName, installed).map((match) => this.#add(mode, match, autoSelection)),
        );
      await queries.batch(matches);
    });
  }

  /**
   * Puts a new list in the place of the last one, with what its patterns match; the user's own choices stay, unless it
   * takes over what it has of them.
   */
  applyAutoSelection(
    packages: ReadonlySet<string>,
    mode: AppProxyMode,
    installed: ReadonlySet<string>,
    { takesOver = false } = {},
  ): Promise<void> {
    const selectedTwice = this.#db
      .updateTable("appProxyEntries")
      .where("mode", "=", mode)
      .where("flags", "=", autoSelection | userSelection);
    const additions = [...packages].flatMap((pkgName) => [pkgName, ...matchesOf(pkgName, installed)]);
    return this.#db.batch([
      ...this.#remove(autoSelection, [mode]),
      ...additions.map((pkgName) => this.#add(mode, pkgName, autoSelection)),
      ...(takesOver ? [selectedTwice.set({ flags: autoSelection })] : []),
    ]);
  }

  clearAutoSelected(mode: AppProxyMode): Promise<void> {
    return this.#db.batch(this.#remove(autoSelection, [mode]));
  }

  /** A tap on the app's check box. */
  updatePkg(mode: AppProxyMode, pkgName: string): Promise<void> {
    return this.#db.transaction(async (queries) => {
      const rows = queries.selectFrom("appProxyEntries").select("flags");
      const row = await rows.where("mode", "=", mode).where("pkgName", "=", pkgName).executeTakeFirst();
      const flags = flagsAfterTap(row?.flags ?? 0);
      await queries.batch([
        queries.replaceInto("appProxyEntries").values({ mode, pkgName, flags }),
        this.#removeEmpty(),
      ]);
    });
  }

  async clearAll(mode: AppProxyMode): Promise<void> {
    await this.#db.deleteFrom("appProxyEntries").where("mode", "=", mode).execute();
  }

  async getPkgsByFlag(flag: PkgFlag, mode: AppProxyMode): Promise<string[]> {
    const rows = await this.#db.selectFrom("appProxyEntries").selectAll().where("mode", "=", mode).execute();
    return rows.filter(({ flags }) => hasFlag(flags, flag)).map(({ pkgName }) => pkgName);
  }

  /** Replaces all that the user chose, in both modes. */
  importPkgs(backup: PerAppProxyBackup): Promise<void> {
    const additions = appProxyModes.flatMap((mode) => [
      ...backup[mode].selected.map((pkgName) => this.#add(mode, pkgName, userSelection)),
      ...backup[mode].deselected.map((pkgName) => this.#add(mode, pkgName, forceDeselection)),
    ]);
    return this.#db.batch([...this.#remove(userSelection | forceDeselection, appProxyModes), ...additions]);
  }

  /** Brings back what the user took out of the automatic selection; answers all of it, installed or not. */
  revertForceDeselection(mode: AppProxyMode): Promise<string[]> {
    return this.#db.transaction(async (queries) => {
      const rows = queries.selectFrom("appProxyEntries").select("pkgName").where("mode", "=", mode);
      const turnedOff = await rows.where(sql<boolean>`flags & ${forceDeselection}`).execute();
      await queries.batch(this.#remove(forceDeselection, [mode]));
      return turnedOff.map(({ pkgName }) => pkgName);
    });
  }

  /** Keeps these off again, also those that the automatic selection doesn't have at present. */
  forceDeselect(mode: AppProxyMode, packages: readonly string[]): Promise<void> {
    const rows = this.#db.updateTable("appProxyEntries").where("mode", "=", mode).where("pkgName", "in", packages);
    return this.#db.batch([
      ...packages.map((pkgName) => this.#add(mode, pkgName, forceDeselection)),
      rows.set({ flags: sql`flags & ${~userSelection}` }),
    ]);
  }

  #add(mode: AppProxyMode, pkgName: string, flag: PkgFlag): Compilable {
    return this.#db
      .insertInto("appProxyEntries")
      .values({ mode, pkgName, flags: flag })
      .onConflict((row) => row.columns(["mode", "pkgName"]).doUpdateSet({ flags: sql`flags | ${flag}` }));
  }

  /** A row of which nothing is left goes. */
  #remove(flags: number, modes: readonly AppProxyMode[]): readonly Compilable[] {
    const table = this.#db.updateTable("appProxyEntries").where("mode", "in", modes);
    return [table.set({ flags: sql`flags & ${~flags}` }), this.#removeEmpty()];
  }

  #removeEmpty(): Compilable {
    return this.#db.deleteFrom("appProxyEntries").where("flags", "=", 0);
  }
}

/** None for what is no pattern. */
const matchesOf = (pattern: string, installed: ReadonlySet<string>) =>
  pattern.endsWith(".*") ? [...installed].filter((pkgName) => pkgName.startsWith(pattern.slice(0, -1))) : [];

export const appProxyDataSourceProvider = provider((ref) => new AppProxyDao(ref.watch(dbProvider)), {
  disposeDelay: 0,
});
