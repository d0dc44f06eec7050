import { join } from "node:path";
import { createDevice } from "./create_device.ts";

// Run by a test, which kills it in the middle of its work. Everything is written in pairs that must stay equal.
process.stdin.resume().on("end", () => process.exit()); // a test that died can't kill it any more
const { files, preferences, database } = createDevice({ directory: process.argv[2] }).connect();
const { baseDir } = await files.directories();
const db = await database.open(join(baseDir, "db.sqlite"));
await database.execute(db, [{ sql: "create table if not exists pairs (a, b)", parameters: [] }]);

for (let round = 1; ; round++) {
  const long = String(round).repeat(50_000);
  await Promise.all([
    files.write(join(baseDir, "file"), Buffer.from(long + long)),
    preferences.write("plain", "pair", [long, long]),
    preferences.write("protected", "pair", [long, long]),
    database.execute(db, [
      { sql: "begin", parameters: [] },
      { sql: "insert into pairs values (?, null)", parameters: [long] },
      { sql: "update pairs set b = a", parameters: [] },
      { sql: "commit", parameters: [] },
    ]),
  ]);
  if (round === 1) console.log("writing");
}
