import type { AppProxyMode } from "../model/app_proxy_mode.ts";
import type { SqlResult, SqlStatement } from "../platform/database.ts";
import { PkgFlag } from "./tables.ts";

/** To be raised with every change of `schema`: a file that has this version is left as it is. */
export const schemaVersion = 8;

/**
 * Each table's columns as SQL declares them, and its key. A column added here is added to older files, too, so it needs a
 * default if it is "not null".
 */
export const schema = {
  profile_entries: {
    columns: {
      id: "text not null",
      type: "text not null",
      active: "integer not null",
      name: "text not null check (name <> '')",
      url: "text",
      last_update: "integer not null",
      update_interval: "integer",
      upload: "integer",
      download: "integer",
      total: "integer",
      expire: "integer",
      web_page_url: "text",
      support_url: "text",
      populated_headers: "text",
      user_override: "text",
      pinned: "integer not null default 0",
      sort_index: "integer",
    },
    key: "id",
  },
  app_proxy_entries: {
    columns: {
      mode: "text not null",
      pkg_name: "text not null",
      flags: "integer not null default 0",
    },
    key: "mode, pkg_name",
  },
} as const;

/** The file was written by a newer version of the app. */
export class NewerDatabaseError extends Error {
  constructor(version: number) {
    super(`the database has version ${version}, newer than the app`);
    this.name = "NewerDatabaseError";
  }
}

type Run = (...statements: (string | SqlStatement)[]) => Promise<SqlResult[]>;

/** The selected apps that are known outside the database; they outlast its loss. */
export type AppLists = () => Promise<Partial<Record<AppProxyMode, readonly string[]>>>;

/** Brings a new or older file to the present schema; then checks all of it, so that damage shows at once. */
export async function prepareSchema(execute: Run, appLists: AppLists): Promise<void> {
  if (await isOlder(execute)) {
    const apps = insertsOf(await appLists());
    await execute("begin immediate");
    // Another page may have done it while this one waited.
    if (await isOlder(execute)) {
      await execute(...(await changesOf(execute)), ...apps, `pragma user_version = ${schemaVersion}`);
    }
    await execute("commit");
  }
  const [found] = await execute("pragma integrity_check(1)");
  const problem = found?.rows[0]?.integrity_check;
  if (problem === "ok") return;
  // The check calls it damage, too, when the device fails; reading tells that apart.
  await execute(...Object.keys(schema).map((table) => `select * from ${table} not indexed`));
  throw new Error(`the database is malformed: ${problem}`);
}

async function isOlder(execute: Run) {
  const [found] = await execute("pragma user_version");
  const version = Number(found?.rows[0]?.user_version);
  if (version > schemaVersion) throw new NewerDatabaseError(version);
  return version < schemaVersion;
}

/** What the file lacks of the present schema, as statements. */
async function changesOf(execute: Run) {
  const changes: string[] = [];
  for (const [table, { columns, key }] of Object.entries(schema)) {
    const [existing] = await execute(`select name from pragma_table_info('${table}')`);
    const names = new Set(existing?.rows.map(({ name }) => name));
    const missing = Object.entries(columns)
      .filter(([name]) => !names.has(name))
      .map((column) => column.join(" "));
    if (names.size === 0) changes.push(`create table ${table} (${missing}, primary key (${key}))`);
    else changes.push(...missing.map((column) => `alter table ${table} add column ${column}`));
  }
  return changes;
}

const insertsOf = (lists: Awaited<ReturnType<AppLists>>): SqlStatement[] =>
  Object.entries(lists).flatMap(([mode, packages]) =>
    packages.map((pkgName) => ({
      sql: "insert or ignore into app_proxy_entries (mode, pkg_name, flags) values (?, ?, ?)",
      parameters: [mode, pkgName, PkgFlag.userSelection],
    })),
  );
