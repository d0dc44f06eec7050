/*
 * Checks the page database on an actual SQLite file: the types that come back, a transaction left
 * open, failing statements and forbidden files. The tests share one device and one file, and each
 * creates a table of its own in it.
 */
import { join } from "node:path";
import { afterAll, expect, it } from "vitest";
import { createDevice } from "./create_device.ts";

const device = createDevice();
afterAll(() => device.close());
const path = join((await device.connect().files.directories()).baseDir, "db.sqlite");
const query = (sql: string, ...parameters: (string | number | bigint | Uint8Array | null)[]) => ({ sql, parameters });

it("gives back every value as it was stored", async () => {
  const { database } = device.connect();
  const db = await database.open(path);
  // 2 ** 62 lies beyond 2 ** 53, up to which a number holds every integer exactly, so it has to
  // return as a bigint; the smaller integer returns as a plain number.
  const values = [null, "§ متن", 1.5, 1_766_726_400_000, 2n ** 62n, new Uint8Array([0, 255])];
  const [, inserted, selected] = await database.execute(db, [
    query("create table kinds (a, b, c, d integer, e integer, f)"),
    query("insert into kinds values (?, ?, ?, ?, ?, ?)", ...values),
    query("select * from kinds"),
  ]);
  expect(inserted?.changes).toBe(1);
  expect(Object.values(selected?.rows[0] ?? {})).toEqual(values);
});

it("leaves a page that went away in the middle of a transaction without effect on others", async () => {
  const [first, second] = [device.connect(), device.connect()];
  const [a, b] = [await first.database.open(path), await second.database.open(path)];
  await first.database.execute(a, [
    query("create table rows (id)"),
    query("begin immediate"),
    query("insert into rows values (1)"),
  ]);
  // Not awaited yet: the first page holds the write lock, so this can't get through until that
  // page disconnects.
  const blocked = second.database.execute(b, [
    query("begin immediate"),
    query("insert into rows values (2)"),
    query("commit"),
  ]);
  await first.disconnect();
  await blocked;
  const [rows] = await second.database.execute(b, [query("select id from rows")]);
  // Row 1 was never committed, so it is gone with its page.
  expect(rows?.rows).toEqual([{ id: 2 }]);
});

it("stops at the first statement that fails, and opens no other file", async () => {
  const { database } = device.connect();
  const db = await database.open(path);
  await expect(
    database.execute(db, [
      query("create table t (id primary key)"),
      query("select * from missing"),
      query("drop table t"),
    ]),
  ).rejects.toMatchObject({ name: "PlatformError", message: "no such table: missing" });
  // Succeeds only if the table is still there: the create took effect, and the drop after the
  // failure never ran.
  await database.execute(db, [query("insert into t values (1)")]);

  for (const sql of ["/* */ attach '/tmp/x' as x", "vacuum main into '/tmp/x'"]) {
    await expect(database.execute(db, [query(sql)])).rejects.toThrow("own file");
  }
  await expect(database.open("/tmp/x")).rejects.toMatchObject({ code: "outside_app" });
  // Opening read-only must not create the missing file.
  await expect(database.open(`${path}-missing`, { readOnly: true })).rejects.toMatchObject({ code: "SQLITE_CANTOPEN" });
});
