/*
 * Pins or unpins 20 of 1,000 stored profiles and waits for the new list after each, against
 * better-sqlite3 running an update and a sorted select on the same database file. The rows are
 * inserted before the list is watched. One subscription stays open throughout and feeds a subject
 * that keeps the latest list.
 */
import Sqlite from "better-sqlite3";
import { firstValueFrom, ReplaySubject, skip } from "rxjs";
import { createDevice } from "../host/device/create_device.ts";
import { Db } from "../src/core/db/db.ts";
import type { NewProfileEntry } from "../src/core/db/tables.ts";
import { ProfileDao } from "../src/features/profile/data/profile_dao.ts";
import { readRows } from "../src/features/profile/data/profile_entry_mapper.ts";
import type { ProfileEntity } from "../src/features/profile/model/profile_entity.ts";
import { UserOverride } from "../src/features/profile/model/user_override.ts";
import { compare } from "./compare.ts";

const count = 1000;
const changes = 20;

const rows = Array.from({ length: count }, (_, i): NewProfileEntry => {
  // As 7919 and 1000 share no factor, each number from 0 to 999 comes up once, but out of order:
  // 0, 919, 838 and so on. Names are therefore unique, and sorting has work to do.
  const name = `Profile ${(i * 7919) % count}`;
  return {
    id: `${i}`,
    type: "remote",
    active: i === 0,
    name,
    url: `https://provider.example/subscriptions/${i}`,
    lastUpdate: new Date(),
    upload: i,
    download: i,
    total: 10 ** 12,
    expire: new Date(Date.now() + 10 ** 9),
    populatedHeaders: JSON.stringify({ "profile-title": name, "profile-update-interval": "12" }),
    userOverride: UserOverride.toStr({ name }),
  };
});

/** From a change of one profile until the list is there in its new order, against SQLite's own part of that work. */
export async function profilesList() {
  const device = createDevice();
  const { database, files } = device.connect();
  const { baseDir } = await files.directories();
  const db = new Db(database, `${baseDir}/db.sqlite`);
  await db.batch(rows.map((row) => db.insertInto("profileEntries").values(row)));
  const profiles = new ProfileDao(db);
  const lists = new ReplaySubject<readonly ProfileEntity[]>(1);
  profiles.watchAll("name", "ascending").pipe(readRows()).subscribe(lists);
  const direct = new Sqlite(`${baseDir}/db.sqlite`);
  const pin = direct.prepare("update profile_entries set pinned = not pinned where id = ?");
  const select = direct.prepare("select * from profile_entries order by active desc, pinned desc, name");

  await compare(`${changes} changes in a sorted list of ${count} profiles`, {
    async ours() {
      // `slice` copies the last 20 entries, so the loop keeps to them while its edits reorder the
      // list.
      for (const { id, pinned } of (await firstValueFrom(lists)).slice(-changes)) {
        // Subscribed before the edit, so that the new list can't be missed. The subject first
        // replays the list it holds, and without `skip(1)` the wait would end at once with that
        // old one.
        const next = firstValueFrom(lists.pipe(skip(1)));
        await profiles.edit(id, { pinned: !pinned });
        await next;
      }
    },
    yardstick() {
      for (const { id } of rows.slice(-changes)) {
        pin.run(id);
        select.all();
      }
    },
  });
  direct.close();
  await device.close();
}
