import { utimesSync } from "node:fs";
import { relative } from "node:path";
import { afterAll, beforeEach, expect, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { CrashRecords } from "./crash_records.ts";

const device = createDevice();
afterAll(() => device.close());
const { files } = device.connect();
const { workingDir, tempDir } = await files.directories();
const records = new CrashRecords(files, workingDir);

async function leave(path: string, text: string) {
  const file = `${workingDir}/${path}`;
  await files.makeDirectory(file.slice(0, file.lastIndexOf("/")));
  await files.write(file, new TextEncoder().encode(text));
  return file;
}
const excerptOf = (source: string, name: string, crashedAt = "") =>
  records.readCrashExcerpt({ source, name, crashedAt, isCrash: true });

beforeEach(async () => {
  for (const folder of ["app_crashes", "crash_reports", "unclean_exits"]) await files.remove(`${workingDir}/${folder}`);
});

test("the platform host's records are crashes of the app, its own errors aren't", async () => {
  for (const name of ["2025-01-02T03-04-05-123-anr.txt", "2025-01-01T03-04-05-123-dart.txt", "android.txt", "x.log"]) {
    await leave(`app_crashes/${name}`, "");
  }
  expect(await records.appCrashReports()).toEqual([
    {
      name: "2025-01-02T03-04-05-123-anr.txt",
      crashedAt: "2025-01-02T03:04:05Z",
      source: "app_crashes",
      isCrash: true,
    },
    { name: "android.txt", crashedAt: "", source: "app_crashes", isCrash: true },
  ]);
  expect(await records.appCrashFiles()).toHaveLength(3);
});

test("an excerpt begins with the crash, is short, and keeps secrets and servers to itself", async () => {
  const log = "up: no panic: yet\n\npanic: uuid=secret at 192.0.2.7:443 \n\tgoroutine 71\n";
  await leave("crash_reports/one/go.log", log);
  expect(await excerptOf("crash_reports", "one")).toEqual({
    title: "panic: uuid=*** at ***:443",
    text: "panic: uuid=*** at ***:443 \n\tgoroutine 71",
  });
  await leave("app_crashes/long.txt", `\n${"x".repeat(250)}\n${"line\n".repeat(100)}`);
  const long = await excerptOf("app_crashes", "long.txt");
  expect(long?.title).toBe(`${"x".repeat(200)}…`);
  expect(long?.text.split("\n")).toHaveLength(60);
  await leave("data/box.log", "y".repeat(4000));
  expect((await excerptOf("core", "data/box.log"))?.text).toBe(`${"y".repeat(3000)}\n…`);
  await leave("app_crashes/blank.txt", " \n\n");
  expect(await excerptOf("app_crashes", "blank.txt")).toBeNull();
  expect(await excerptOf("app_crashes", "missing.txt")).toBeNull();
  expect(await excerptOf("oom_reports", "two")).toMatchObject({
    text: "The core ran out of memory (oom_reports/two).",
  });
});

const elsewhere = relative(workingDir, tempDir);

test.each([
  ["core", `${elsewhere}/go.log`],
  ["app_crashes", `../${elsewhere}/go.log`],
  ["crash_reports", `../${elsewhere}`],
  ["unclean_exits", `../${elsewhere}`],
])("a name that leads out of the working directory gives no excerpt: %s %s", async (source, name) => {
  for (const file of ["go.log", "heartbeat.json"]) await leave(`${elsewhere}/${file}`, "private");
  await files.makeDirectory(`${workingDir}/${source}`);
  expect(await excerptOf(source, name)).toBeNull();
});

test("the end of the VPN service is explained by a crash of the app right after it", async () => {
  const exit = "2025-01-02T03-04-05";
  const crashedAt = "2025-01-02T03:04:05Z";
  await leave("app_crashes/2025-01-02T03-04-35-000-dart.txt", "an error in a page");
  await leave("app_crashes/2025-01-02T03-06-15-000-android.txt", "too late");
  const heartbeat = await leave(`unclean_exits/${exit}/heartbeat.json`, `{\n "state": "${"x".repeat(600)}"\n}`);
  utimesSync(heartbeat, new Date("2025-01-02T03:00:00Z"), new Date("2025-01-02T03:00:00Z"));
  expect(await excerptOf("unclean_exits", exit, crashedAt)).toEqual({
    title: "The VPN service ended without stopping",
    text: [
      `The system ended the VPN service, or it crashed, while it ran (unclean_exits/${exit}).`,
      `last heartbeat: { "state": "${"x".repeat(488)}…`,
    ].join("\n"),
  });

  await leave("app_crashes/2025-01-02T03-05-05-000-anr.txt", "Input dispatching timed out\n  at main");
  expect(await excerptOf("unclean_exits", exit, crashedAt)).toMatchObject({
    title: "The VPN service ended without stopping: Input dispatching timed out",
    text: expect.stringMatching(
      /^Input dispatching timed out\n {2}at main\n\(app_crashes\/.*-anr\.txt, unclean_exits\//,
    ),
  });

  await leave("unclean_exits/2025-01-02T03-04-45/heartbeat.json", ""); // the next end, which that crash belongs to
  expect((await excerptOf("unclean_exits", exit, crashedAt))?.title).toBe("The VPN service ended without stopping");
  expect((await excerptOf("unclean_exits", exit, "some time"))?.title).toBe("The VPN service ended without stopping");
});
