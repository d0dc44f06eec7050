/*
 * Makes older, newer, damaged and unreadable files, and checks what opening them does and which
 * profiles a wipe brings back. Files are written or altered directly while the Db under test has
 * none open. The wipe then closes that Db, replaces the file and reads the profiles through a new
 * one.
 */
import { readFileSync, writeFileSync } from "node:fs";
import Sqlite from "better-sqlite3";
import { afterAll, beforeEach, expect, it } from "vitest";
import { createDevice } from "../../../host/device/create_device.ts";
import { Db } from "./db.ts";
import { NewerDatabaseError, schemaVersion } from "./schema.ts";
import { wipeDatabase } from "./wipe_database.ts";

const device = createDevice();
const platform = device.connect();
const { baseDir } = await platform.files.directories();
afterAll(() => device.close());

let count = 0;
let path: string;
let db: Db;
beforeEach(() => {
  path = `${baseDir}/${++count}.sqlite`;
  db = new Db(platform.database, path);
});
const brokenPath = () => path.replace(".sqlite", ".broken.sqlite");

/** Writes the file as another version of the app would have. */
function prepare(...sql: string[]) {
  const file = new Sqlite(path);
  file.pragma("journal_mode = WAL");
  for (const statement of sql) file.exec(statement);
  file.close();
}
const columns = "id text primary key, type text, active integer, name text, last_update integer";
const profiles = () => db.selectFrom("profileEntries").select(["id", "name", "active", "pinned"]).execute();

/**
 * Closes first, because the file is about to be replaced. The active profile gets a star, so one
 * list shows both what survived and which one is active.
 */
async function wipe() {
  await db.close();
  await wipeDatabase(platform, path);
  db = new Db(platform.database, path);
  return (await profiles()).map(({ id, active }) => (active ? `${id}*` : id));
}

it("adds to an older file what it lacks, though several pages open it at once", async () => {
  prepare(
    `create table profile_entries (${columns})`,
    "insert into profile_entries values ('a', 'remote', 1, 'Home', 0)",
    "pragma user_version = 3",
  );
  // Both may find version 3, but one has to wait for the other's write lock and then checks the
  // version again. Without that second check it would add the same columns twice and fail.
  await Promise.all([db, new Db(device.connect().database, path)].map((page) => page.open()));
  expect(await profiles()).toEqual([{ id: "a", name: "Home", active: true, pinned: false }]);
  await db.insertInto("appProxyEntries").values({ mode: "include", pkgName: "a.b" }).execute();
});

it("leaves a newer file alone until it is wiped, and then brings back its profiles", async () => {
  // Each row tests a rule: "a" loses its text in `pinned` and the unknown colour, but stays; "b"
  // and "c" are both active, and the earlier one keeps that; "d" has no name and can't be
  // inserted.
  prepare(
    `create table profile_entries (${columns}, pinned text, colour text)`,
    `insert into profile_entries values
      ('a', 'remote', 0, 'Home', 0, 'yes', 'red'), ('b', 'local', 1, 'Work', 0, null, null),
      ('c', 'local', 1, 'Work', 0, null, null), ('d', 'local', 1, null, 0, null, null)`,
    `pragma user_version = ${schemaVersion + 1}`,
  );
  // Taken before the refused opening, so the comparison at the end also shows that this changed
  // nothing.
  const old = readFileSync(path);
  await expect(db.open()).rejects.toThrow(NewerDatabaseError);
  expect(await wipe()).toEqual(["a", "b*", "c"]);
  expect(readFileSync(brokenPath())).toEqual(old);
});

/** Where a profile's values begin in the file: the bytes before them tell their types and lengths. */
const startOf = (file: Buffer, id: string) => file.lastIndexOf(`${id}local`);

function damagePage(file: Buffer, id: string) {
  // Rounds down to the start of the page: a row at 9000 gives 8192, and the bytes up to 12287 are
  // overwritten.
  const page = Math.floor(startOf(file, id) / 4096) * 4096;
  file.fill(0xff, page, page + 4096);
}

// Damage to "b" and "e" costs these two and no neighbour. In the last case the key's index is hit
// instead, and all six come back, since the salvage goes by position and row id.
it.each<[string, number, (file: Buffer, id: string) => unknown, string[]]>([
  ["pages", 3000, damagePage, ["a*", "c", "d", "f"]], // each row fills one
  ["rows", 0, (file, id) => file.writeUInt8(0x7f, startOf(file, id) - 1), ["a*", "c", "d", "f"]],
  ["keys", 0, (file) => file.fill(0xff, 2 * 4096, 3 * 4096), ["a*", "b", "c", "d", "e", "f"]],
])("finds damaged %s when it opens, and reads around them", async (_, length, damage, left) => {
  // With 3000 characters, two rows don't fit into 4096 bytes, so damage to one page hits one row;
  // with none, the rows share a page.
  const userOverride = "x".repeat(length);
  const row = (id: string) =>
    ({ id, name: id, type: "local", active: false, lastUpdate: new Date(), userOverride }) as const;
  await db
    .insertInto("profileEntries")
    .values([..."abcdef"].map(row))
    .execute();
  await db.close();
  const file = readFileSync(path);
  for (const id of "be") damage(file, id);
  writeFileSync(path, file);

  db = new Db(platform.database, path);
  await expect(db.open()).rejects.toThrow("malformed");
  // No row was stored as active, so the wipe picks the first that is left, "a".
  expect(await wipe()).toEqual(left);
});

it("starts anew where nothing can be read", async () => {
  const noise = Buffer.alloc(10_000, "noise");
  writeFileSync(path, noise);
  await expect(db.open()).rejects.toThrow("not a database");
  // The salvage fails on such a file and counts as no rows, so the new database is empty.
  expect(await wipe()).toEqual([]);
  expect(readFileSync(brokenPath())).toEqual(noise);
});
