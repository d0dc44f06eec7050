/*
 * Starts a child process on a fresh directory, kills it after a short delay and opens the same
 * directory with a new device. The file, the preferences and the database rows are each turned
 * into pairs whose two halves must be equal, so a write that was only half done shows as a
 * difference.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout } from "node:timers/promises";
import { fileURLToPath } from "node:url";
import { expect, it } from "vitest";
import { createDevice } from "./create_device.ts";

const writer = fileURLToPath(new URL("write_until_killed.ts", import.meta.url));

it.concurrent.each([0, 5, 11, 23])(
  "finds everything whole after it was killed while it wrote (%i ms)",
  async (delay) => {
    const directory = mkdtempSync(join(tmpdir(), "korvane-kill-"));
    const child = spawn(process.execPath, ["--import", "tsx", writer, directory], {
      stdio: ["pipe", "pipe", "inherit"],
    });
    // The delay counts from the child's first output, so its start-up time doesn't use it up.
    await once(child.stdout, "data");
    await setTimeout(delay);
    // This signal can't be caught, so the child gets no chance to finish a write.
    child.kill("SIGKILL");
    await once(child, "exit");

    const device = createDevice({ directory });
    const { files, preferences, database } = device.connect();
    const { baseDir } = await files.directories();
    const content = new TextDecoder().decode(await files.read(join(baseDir, "file")));
    const db = await database.open(join(baseDir, "db.sqlite"));
    const [integrity, rows] = await database.execute(db, [
      { sql: "pragma integrity_check", parameters: [] },
      { sql: "select a, b from pairs", parameters: [] },
    ]);
    // The file is cut in the middle: "abab" gives "ab" twice, and an odd length can't give equal
    // halves.
    const pairs = [
      [content.slice(0, content.length / 2), content.slice(content.length / 2)],
      (await preferences.load("plain")).pair as string[],
      (await preferences.load("protected")).pair as string[],
      ...(rows?.rows ?? []).map(({ a, b }) => [a, b]),
    ];
    expect(integrity?.rows).toEqual([{ integrity_check: "ok" }]);
    // The file and the preferences make three pairs, so a fourth proves that the table has rows.
    expect(pairs.length).toBeGreaterThan(3);
    // Two empty halves are equal too, but fail here because a must not be empty.
    for (const [a, b] of pairs) expect(a && a === b).toBe(true);

    await device.close();
    rmSync(directory, { recursive: true });
  },
);
