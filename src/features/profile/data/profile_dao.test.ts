/*
 * Runs `ProfileDao` against a real SQLite file on a test device and checks the rules that its
 * transactions keep: names of their own, one active profile, and the order of the list. The tests
 * share one database, whose table is emptied before each of them, so they can't run side by side.
 * Rows go in through `insert`, and results are read back by id or as the first value of a watched
 * query.
 */
import { firstValueFrom } from "rxjs";
import { afterAll, beforeEach, expect, it, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { Db } from "../../../core/db/db.ts";
import type { NewProfileEntry } from "../../../core/db/tables.ts";
import type { ProfilesSort, SortMode } from "../../../core/model/profiles_sort.ts";
import { ProfileDao } from "./profile_dao.ts";

const device = createDevice();
const { database, files } = device.connect();
const { baseDir } = await files.directories();
afterAll(() => device.close());

const db = new Db(database, `${baseDir}/db.sqlite`);
const profiles = new ProfileDao(db);
beforeEach(() => db.deleteFrom("profileEntries").execute());

/**
 * The name defaults to the id, so a list of names also tells which rows are there.
 */
const row = (id: string, more: Partial<NewProfileEntry> = {}): NewProfileEntry => ({
  id,
  type: "remote",
  active: false,
  name: id,
  lastUpdate: new Date(0),
  ...more,
});
/** The rows in the list's order, the active one with a star. */
async function list(sort: ProfilesSort = "name", mode: SortMode = "ascending") {
  // Takes the current rows and unsubscribes, so no watch outlives the check.
  const rows = await firstValueFrom(profiles.watchAll(sort, mode));
  return rows.map(({ name, active }) => (active ? `${name}*` : name)).join(", ");
}

// A number is counted up from the bare name, not from the one asked for: with "Work (5)" taken,
// "Work" itself is free. Names compare by exact case, and "Work mail" shares only the beginning. "
// (2)" has nothing before its number, so all of it is the base and gets a second number.
test.each([
  [["Work"], "Work", "Work (2)"],
  [["Work", "Work (2)"], "Work (2)", "Work (3)"],
  [["Work (5)"], "Work (5)", "Work"],
  [["work", "Work mail"], "Work", "Work"],
  [[" (2)"], " (2)", " (2) (2)"],
])("beside %j, a new %j is called %j", async (stored, name, expected) => {
  for (const other of stored) await profiles.insert(row(other));
  await profiles.insert(row("new", { name }));
  expect((await profiles.getById("new"))?.name).toBe(expected);
});

it("keeps one profile active, and gives each its own name, however many come at once", async () => {
  // None waits for the one before, so reading the taken names and writing the new one must be a
  // single transaction. The last call wins the active place.
  await Promise.all(Array.from({ length: 20 }, (_, i) => profiles.insert(row(`${i}`, { name: "Work", active: true }))));
  const rows = await firstValueFrom(profiles.watchAll("name", "ascending"));
  expect(rows.filter(({ active }) => active).map(({ id }) => id)).toEqual(["19"]);
  expect(new Set(rows.map(({ name }) => name)).size).toBe(20);

  await profiles.edit("3", { active: true });
  await profiles.insert(row("quiet", { active: true }), { yieldsToActive: true });
  expect(await firstValueFrom(profiles.watchActiveProfile())).toMatchObject({ id: "3" });
});

it("activates the first of the others when the active profile is deleted, and only then", async () => {
  for (const id of ["b", "a", "c"]) await profiles.insert(row(id, { active: true }));
  // An inactive row goes, so "c" stays active.
  await profiles.deleteById("a");
  expect(await list()).toBe("c*, b");
  await profiles.deleteById("c");
  expect(await list()).toBe("b*");
  // With no row left, `min(rowid)` is null and the update matches nothing.
  await profiles.deleteById("b");
  expect(await list()).toBe("");
});

it("lets an update rename a profile unless that makes two alike", async () => {
  for (const id of ["Work", "Work (2)"]) await profiles.insert(row(id));
  // "Work" is the stored name without its number and is still taken, so the name stays while the
  // link is written.
  await profiles.edit("Work (2)", { name: "Work", url: "https://a.example" });
  expect(await profiles.getById("Work (2)")).toMatchObject({ name: "Work (2)", url: "https://a.example" });
  await profiles.edit("Work", { name: "Home" });
  // The first profile is "Home" by now, which frees "Work". The function gets the stored row, with
  // the link from the edit before.
  await profiles.edit("Work (2)", ({ url }) => ({ name: "Work", supportUrl: url }));
  expect(await profiles.getById("Work (2)")).toMatchObject({ name: "Work", supportUrl: "https://a.example" });
  // A missing id must end the edit before it deactivates the others.
  await profiles.edit("gone", { active: true });
  expect(await list()).toBe("Home, Work");
});

it("lists the active and pinned profiles first, and those that have run out last", async () => {
  const past = new Date(1000);
  const future = new Date(Date.now() + 60_000);
  // "used up" has 10 of 10 and counts as spent, "b" with 9 of 10 does not. A total of 0 makes the
  // division null, which counts as usable. "pinned" has expired too, but pinning is sorted before
  // that.
  const rows: [string, Partial<NewProfileEntry>][] = [
    ["expired", { expire: past, lastUpdate: new Date(9) }],
    ["used up", { upload: 6, download: 4, total: 10, expire: future, lastUpdate: new Date(8) }],
    ["b", { upload: 5, download: 4, total: 10, expire: future, lastUpdate: new Date(3) }],
    ["C", { upload: 5, download: 4, total: 0, lastUpdate: new Date(4) }],
    ["a", { lastUpdate: new Date(5) }],
    ["pinned", { pinned: true, expire: past }],
    ["active", { active: true }],
  ];
  for (const [id, more] of rows) await profiles.insert(row(id, more));
  await profiles.setSortIndexes(new Map(["b", "expired"].map((id, index) => [id, index])));
  expect(await list("name", "ascending")).toBe("active*, pinned, C, a, b, expired, used up");
  expect(await list("lastUpdate", "descending")).toBe("active*, pinned, a, C, b, expired, used up");
  // By hand, neither the mode nor what is left counts: the two placed rows come first, then the
  // others by latest update, 8, 5, 4.
  expect(await list("manual", "descending")).toBe("active*, pinned, b, expired, used up, a, C");
});
