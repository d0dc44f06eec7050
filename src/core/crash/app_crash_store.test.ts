import { afterAll, beforeEach, expect, test, vi } from "vitest";
import { createDevice } from "../../../host/device/create_device.ts";
import { AppCrashStore } from "./app_crash_store.ts";

const device = createDevice();
const { files } = device.connect();
const { workingDir } = await files.directories();
const folder = `${workingDir}/app_crashes`;
afterAll(() => device.close());
beforeEach(() => files.remove(folder));

const names = async () => (await files.list(folder)).map(({ name }) => name).sort();

test("a record made before the folder is open is written then, named by its time", async () => {
  vi.useFakeTimers({ now: new Date("2025-01-02T03:04:05.123Z"), toFake: ["Date"] });
  const store = new AppCrashStore();
  store.record(new RangeError("too far from https://me:secret@a.example"));
  store.record("the same millisecond");
  vi.useRealTimers();
  await store.open(files, workingDir);
  await expect.poll(() => names()).toEqual(["2025-01-02T03-04-05-123-dart.txt", "2025-01-02T03-04-05-124-dart.txt"]);
  const text = new TextDecoder().decode(await files.read(`${folder}/2025-01-02T03-04-05-123-dart.txt`));
  expect(text).toMatch(/^RangeError: too far from https:\/\/\*\*\*@a\.example\n\n +at .*app_crash_store\.test/);
});

test("a storm of errors leaves ten files, and so does the platform host's", async () => {
  const written = vi.spyOn(files, "write");
  const store = new AppCrashStore();
  await store.open(files, workingDir);
  await files.write(`${folder}/2020-01-02T03-04-05-123-anr.txt`, new Uint8Array());
  for (let i = 0; i < 100; i++) store.record("again and again");
  for (let i = 0; i < 30; i++) store.record(`error ${i}`);
  await expect.poll(() => written).toHaveBeenCalledTimes(1 + 20);
  await expect.poll(() => names()).toHaveLength(10);
  expect((await names()).join()).not.toContain("anr");
});
