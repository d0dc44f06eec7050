/*
 * Runs Db against the database of a device made for the tests, with a new file for each test, so
 * rows never leak from one to the next. The cases cover how values survive storage, how
 * transactions and batches keep apart in the queue, and when a watched query is read again. The
 * helpers build statements, and a test decides whether these run alone, in a batch or in a
 * transaction.
 */
import { afterAll, beforeEach, expect, it, vi } from "vitest";
import { createDevice } from "../../../host/device/create_device.ts";
import { PlatformError } from "../platform/platform_error.ts";
import { Db } from "./db.ts";
import type { NewProfileEntry } from "./tables.ts";

const device = createDevice();
const { database, files } = device.connect();
const { baseDir } = await files.directories();
afterAll(() => device.close());

let db: Db;
let count = 0;
beforeEach(() => {
  db = new Db(database, `${baseDir}/${++count}.sqlite`);
});

/**
 * The time ends in 123 ms, so a store that kept whole seconds would fail the comparison of rows.
 */
const profile = (id: string, more: Partial<NewProfileEntry> = {}): NewProfileEntry => ({
  id,
  type: "remote",
  active: false,
  name: id,
  lastUpdate: new Date(1_766_726_400_123),
  ...more,
});
/**
 * Nothing is sent yet. Though built on `db`, the statements can go to the batch of a transaction,
 * which merely compiles them and sends them its own way; executed directly in there, they would
 * wait for the very transaction that waits for them.
 */
const insert = (...profiles: NewProfileEntry[]) => profiles.map((row) => db.insertInto("profileEntries").values(row));
const readIds = async () => (await db.selectFrom("profileEntries").select("id").execute()).map(({ id }) => id);

it("gives back rows as they were stored, and leaves out what a partial row leaves out", async () => {
  // Values that are easily lost: quotes in a text, a number beyond 32 bits, and a date whose
  // stored value is 0.
  const full = profile("a", {
    active: true,
    name: "'); DROP TABLE profile_entries;--",
    url: "https://a.example/s?t=§",
    updateInterval: 43_200,
    total: 5 * 2 ** 40,
    expire: new Date(0),
    pinned: true,
    sortIndex: 3,
  });
  await db.batch(insert(full, profile("b")));
  // An undefined value leaves its column alone, so `pinned` stays true, while null is written to
  // `url`.
  await db.updateTable("profileEntries").set({ pinned: undefined, url: null }).where("active", "=", true).execute();
  const rows = await db.selectFrom("profileEntries").selectAll().orderBy("id").execute();
  const none = {
    upload: null,
    download: null,
    webPageUrl: null,
    supportUrl: null,
    populatedHeaders: null,
    userOverride: null,
  };
  expect(rows).toEqual([
    { ...none, ...full, url: null },
    {
      ...none,
      ...profile("b"),
      url: null,
      updateInterval: null,
      total: null,
      expire: null,
      pinned: false,
      sortIndex: null,
    },
  ]);
});

it("keeps what others store while a transaction is rolled back", async () => {
  // It takes the queue first, so the lone insert waits until the rollback is over and isn't undone
  // with it.
  const failing = db.transaction(async (queries) => {
    await queries.insertInto("profileEntries").values(profile("lost")).execute();
    throw new Error("changed my mind");
  });
  const [first] = insert(profile("alone"));
  const results = await Promise.allSettled([
    failing,
    first?.execute(),
    db.transaction((queries) => queries.batch(insert(profile("x"), profile("y")))),
    db.batch(insert(profile("z"), profile("x"))),
  ]);
  // The last batch fails at "x", which the transaction before it has stored, and so "z" is lost as
  // well.
  expect(results.map(({ status }) => status)).toEqual(["rejected", "fulfilled", "fulfilled", "rejected"]);
  expect(await readIds()).toEqual(["alone", "x", "y"]);
});

it("tells who watches a query of each committed change of its tables, once", async () => {
  const heard: string[] = [];
  const subscription = db
    .watch(db.selectFrom("profileEntries").select("id"))
    .subscribe((rows) => heard.push(rows.map(({ id }) => id).join()));
  await db.transaction(async (queries) => {
    await queries.batch(insert(profile("a"), profile("b")));
    await queries.updateTable("profileEntries").set({ active: true }).where("id", "=", "a").execute();
  });
  await db.insertInto("appProxyEntries").values({ mode: "include", pkgName: "a.b" }).execute();
  // The rejection ends the work without waiting for the delete. Whether that is refused as too
  // late or rolled back, watchers hear nothing.
  await db
    .transaction((queries) => Promise.all([queries.deleteFrom("profileEntries").execute(), Promise.reject()]))
    .catch(() => {});
  await db.deleteFrom("profileEntries").where("id", "=", "b").execute();
  // The watcher's read was queued when the delete was announced; once this later one has answered,
  // "a" has been heard.
  await readIds();
  subscription.unsubscribe();
  expect(heard).toEqual(["", "a,b", "a"]);
});

it("reads a watched query again until the device can, and ends it when the file is damaged", async () => {
  // Preparing the schema uses selects of its own, which the spy below would make fail.
  await db.open();
  let problem: string | null = "SQLITE_BUSY";
  let failures = 0;
  const execute = database.execute.bind(database);
  const spy = vi.spyOn(database, "execute").mockImplementation(async (connection, statements) => {
    if (!problem || !statements[0]?.sql.startsWith("select")) return execute(connection, statements);
    failures++;
    throw new PlatformError(problem, "no");
  });
  const heard: string[] = [];
  db.watch(db.selectFrom("profileEntries").select("id")).subscribe({
    next: (rows) => heard.push(rows.map(({ id }) => id).join()),
    error: ({ code }) => heard.push(code),
  });
  // The pauses double: reads fail at about 0, 100 and 300 ms, and the next one, some 400 ms later,
  // finds the problem gone.
  await vi.waitFor(() => expect(failures).toBe(3));
  problem = null;
  await vi.waitFor(() => expect(heard).toEqual([""]));

  problem = "SQLITE_IOERR_READ";
  await db.batch(insert(profile("a")));
  await vi.waitFor(() => expect(failures).toBe(4));
  problem = null;
  // This change wakes the waiting watcher if its timer hasn't yet. "a" may be heard in between,
  // hence the look at the last entry.
  await db.batch(insert(profile("b")));
  await vi.waitFor(() => expect(heard.at(-1)).toBe("a,b"));

  // This code isn't a storage error, so there is no further try and the subscriber gets the error
  // itself.
  problem = "SQLITE_CORRUPT";
  await db.batch(insert(profile("c")));
  await vi.waitFor(() => expect(heard.at(-1)).toBe(problem));
  spy.mockRestore();
});
