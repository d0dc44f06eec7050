/*
 * Tests the file service on real directories: first that calls stay within the app's folders, then
 * that they keep their order. Both tests share one device, which is closed after them. Asking for
 * the directories comes first, since it also creates the folders in which the links are made.
 */
import { symlinkSync } from "node:fs";
import { join } from "node:path";
import { afterAll, expect, it } from "vitest";
import { createDevice } from "./create_device.ts";

const device = createDevice();
afterAll(() => device.close());
const { files } = device.connect();
const { baseDir, workingDir } = await files.directories();
const bytes = (text: string) => new TextEncoder().encode(text);

it("has files in the app's directories only, wherever a path or a link leads", async () => {
  const inside = join(workingDir, "a");
  await files.write(inside, bytes("a"));
  symlinkSync(device.directory, join(baseDir, "out"));
  // The target doesn't exist yet, so a write that followed this link would create a file outside.
  symlinkSync(join(device.directory, "new"), join(baseDir, "dangling"));

  const outside = { code: "outside_app" };
  // The third path begins with the same letters as baseDir but is its neighbour, so comparing the
  // beginnings of the two texts would not be enough.
  for (const path of [
    "/etc/passwd",
    "a",
    `${baseDir}-2/a`,
    join(baseDir, "../x"),
    join(baseDir, "out/preferences.json"),
  ]) {
    await expect(files.read(path), path).rejects.toMatchObject(outside);
    await expect(files.write(path, bytes("b")), path).rejects.toMatchObject(outside);
    await expect(files.copy(inside, path), path).rejects.toMatchObject(outside);
    await expect(files.remove(path), path).rejects.toMatchObject(outside);
  }
  await expect(files.write(join(baseDir, "dangling"), bytes("b"))).rejects.toThrow();

  // A link itself can be removed; what it leads to stays.
  await files.remove(join(baseDir, "out"));
  expect(await files.info(join(baseDir, "out"))).toBeNull();
  expect(await files.info(inside)).toMatchObject({ size: 1, isDirectory: false });
  // The app's folder itself counts as outside when it is to be removed, though its contents don't.
  await expect(files.remove(baseDir)).rejects.toMatchObject(outside);
});

it("carries out calls in their order, even when nobody waits for them", async () => {
  const path = join(baseDir, "log/app.log");
  files.makeDirectory(join(baseDir, "log"));
  files.write(path, bytes("first"));
  files.write(path, bytes("one\n"));
  files.append(path, bytes("two\n"));
  files.copy(path, `${path}.1`);
  files.remove(path);
  // The second write replaced "first", so the copy holds "one\n" and "two\n", 4 + 4 = 8 bytes.
  expect(await files.list(join(baseDir, "log"))).toMatchObject([{ name: "app.log.1", size: 8 }]);
  // The last 5 of 8 bytes start at the first line break; asking for 100 gives all 8.
  expect(await files.read(`${path}.1`, 5)).toEqual(bytes("\ntwo\n"));
  expect(await files.read(`${path}.1`, 100)).toHaveLength(8);
  // One match is enough, even across a line break, but upper and lower case must agree.
  expect(await files.contains(`${path}.1`, ["three", "e\ntw"])).toBe(true);
  expect(await files.contains(`${path}.1`, ["three", "One"])).toBe(false);
  await expect(files.read(path)).rejects.toMatchObject({ code: "not_found" });
});
