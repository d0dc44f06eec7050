import { CompiledQuery } from "kysely";
import { infraLogger } from "../logger/logger.ts";
import type { SqlResult } from "../platform/database.ts";
import type { Platform } from "../platform/platform.ts";
import { DbConnection } from "./db_connection.ts";
import { salvageProfiles } from "./salvage_profiles.ts";
import { isStorageError } from "./storage_error.ts";

const logger = infraLogger("WipeDatabase");

/**
 * Puts a new database, with all profiles that can still be read, in the place of one that can't be opened. The old one
 * stays beside it as "….broken.sqlite". An error of the storage ends the wipe, since it would cost sound profiles.
 */
export async function wipeDatabase({ database, files }: Platform, path: string): Promise<void> {
  const broken = path.replace(/\.sqlite$/, ".broken.sqlite");
  const restored = path.replace(/\.sqlite$/, ".restored.sqlite");
  const removeCompanions = async (of: string) => {
    for (const ending of ["-wal", "-shm", "-journal"]) await files.remove(of + ending);
  };

  await removeCompanions(broken);
  await files.copy(path, broken);
  if (await files.info(`${path}-wal`)) await files.copy(`${path}-wal`, `${broken}-wal`);

  const rows = await salvageProfiles(database, broken).catch((error) => {
    if (isStorageError(error)) throw error;
    logger.warning("nothing can be read from the broken database", error);
    return [];
  });

  // Complete before it takes the old one's place: whoever ends the app meanwhile is asked again.
  await files.remove(restored);
  await removeCompanions(restored);
  const connection = new DbConnection(database, restored);
  const count = await insertProfiles(connection, rows).finally(() => connection.close());

  await removeCompanions(path);
  await files.copy(restored, path);
  await files.remove(restored);
  logger.info(`restored [${count}] of [${rows.length}] profiles`);
}

/** Answers how many of them could be used; one of those is active. */
async function insertProfiles(connection: DbConnection, rows: SqlResult["rows"]): Promise<number> {
  let count = 0;
  for (const row of rows) {
    const columns = Object.keys(row);
    const sql = `insert into profile_entries (${columns}) values (${columns.map(() => "?")})`;
    try {
      await connection.execute([CompiledQuery.raw(sql, Object.values(row))]);
      count++;
    } catch (error) {
      if (isStorageError(error)) throw error; // any other row lacks a value that every profile has
    }
  }
  const firstActive = "select id from profile_entries order by active desc, rowid limit 1";
  await connection.execute([
    CompiledQuery.raw(`update profile_entries set active = (id = (${firstActive}))`),
    CompiledQuery.raw("pragma user_version = 0"), // so that it gets the app lists when the app opens it
  ]);
  return count;
}
