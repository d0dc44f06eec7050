import { afterAll, beforeEach, expect, it } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { Db } from "../../../core/db/db.ts";
import type { AppProxyMode } from "../../../core/model/app_proxy_mode.ts";
import { AppProxyDao } from "./app_proxy_dao.ts";

const device = createDevice();
const { database, files } = device.connect();
const { baseDir } = await files.directories();
afterAll(() => device.close());

let db: Db;
let dao: AppProxyDao;
let count = 0;
beforeEach(() => {
  db = new Db(database, `${baseDir}/${++count}.sqlite`);
  dao = new AppProxyDao(db);
});

type Flags = Readonly<Record<string, number>>;
const store = (mode: AppProxyMode, flags: Flags) =>
  db.batch(
    Object.entries(flags).map(([pkgName, flags]) => db.insertInto("appProxyEntries").values({ mode, pkgName, flags })),
  );
const read = async (mode: AppProxyMode): Promise<Flags> => {
  const rows = await db.selectFrom("appProxyEntries").selectAll().where("mode", "=", mode).execute();
  return Object.fromEntries(rows.map(({ pkgName, flags }) => [pkgName, flags]));
};

const before = { on: 1, off: 2, auto: 4, autoOn: 5, autoOff: 6 };

it.each<[string, () => Promise<unknown>, Flags]>([
  [
    "a new automatic selection",
    () => dao.applyAutoSelection(new Set(["on", "off", "autoOff", "new.*"]), "include", new Set(["new.a", "news.a"])),
    { on: 5, off: 6, autoOn: 1, autoOff: 6, "new.*": 4, "new.a": 4 },
  ],
  ["its end", () => dao.clearAutoSelected("include"), { on: 1, off: 2, autoOn: 1, autoOff: 2 }],
  ["its return", () => dao.revertForceDeselection("include"), { on: 1, auto: 4, autoOn: 5, autoOff: 4 }],
  ["the undo of that", async () => dao.forceDeselect("include", await dao.revertForceDeselection("include")), before],
  ["an undo after further taps", () => dao.forceDeselect("include", ["autoOn"]), { ...before, autoOn: 6 }],
  ["a new start", () => dao.clearAll("include"), {}],
])("%s leaves the other mode and what the user chose", async (_, change, after) => {
  await store("include", before);
  await store("exclude", before);
  await change();
  expect(await read("include")).toEqual(after);
  expect(await read("exclude")).toEqual(before);
});

it("goes through all that a check box can show, tap by tap", async () => {
  await store("include", { auto: 4, both: 3 });
  const flagsAfterTaps = async (pkgName: string) => {
    const seen = [];
    for (let tap = 0; tap < 3; tap++) {
      await dao.updatePkg("include", pkgName);
      seen.push((await read("include"))[pkgName]);
    }
    return seen;
  };
  expect(await flagsAfterTaps("auto")).toEqual([6, 5, 4]);
  expect(await flagsAfterTaps("new")).toEqual([1, undefined, 1]);
  expect(await flagsAfterTaps("both")).toEqual([1, undefined, 1]);
});

it("selects what a pattern matches, and nothing that only begins alike", async () => {
  await store("exclude", { "org.bank.*": 4, "org.bank.pay": 2, "org.mail.*": 1 });
  await dao.matchAutoPatterns(new Set(["org.bank", "org.bank.app", "org.bank.pay", "org.banks.app", "org.mail.app"]));
  expect(await read("exclude")).toEqual({ "org.bank.*": 4, "org.bank.app": 4, "org.bank.pay": 6, "org.mail.*": 1 });
});

it("takes a backup in place of the user's choices in both modes", async () => {
  await store("include", before);
  await store("exclude", before);
  const none = { selected: [], deselected: [] };
  await dao.importPkgs({ include: { selected: ["auto", "a", "b"], deselected: ["autoOn", "b"] }, exclude: none });
  expect(await read("include")).toEqual({ auto: 5, autoOn: 6, autoOff: 4, a: 1, b: 3 });
  expect(await read("exclude")).toEqual({ auto: 4, autoOn: 4, autoOff: 4 });
});
