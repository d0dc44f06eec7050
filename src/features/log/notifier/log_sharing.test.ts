/*
 * Sends logs through the sharing code on a test device and reads what arrives on the clipboard or
 * in the last shared file. One test checks that secrets are masked while hosts stay readable, the
 * other that a file over the size limit is cut at a line break.
 */
import { afterAll, expect, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import type { LogRecord } from "../../../core/logger/log_record.ts";
import { sharedSize } from "../data/log_path_resolver.ts";
import { logSharingProvider } from "./log_sharing.ts";

const device = createDevice();
afterAll(() => device.close());

test("the recent log is copied and exported with its addresses, but without its secrets", async () => {
  const platform = device.connect();
  const app = await startForTest(platform);
  const record: LogRecord = {
    level: "WARNING",
    loggerName: "core.singbox",
    message: "dial srv.example with uuid=hush",
    error: "https://sub.example/hush",
    time: new Date(),
  };
  await app.read(logSharingProvider).copy([record]);
  await app.read(logSharingProvider).exportToFile([record]);
  const exported = await platform.files.read(device.recorded.shares.at(-1)?.path ?? "");
  // The value after `uuid=` and the path of the address are both masked. The pattern is open at
  // its start because the line begins with details such as the time.
  const shared = expect.stringMatching(/\] dial srv\.example with uuid=\*{3} https:\/\/sub\.example\/\*{3}$/);
  expect([await platform.device.readClipboard(), new TextDecoder().decode(exported)]).toEqual([shared, shared]);
  app.dispose();
});

test("of a long log the last whole lines go out", async () => {
  const platform = device.connect();
  const app = await startForTest(platform);
  const path = `${(await platform.files.directories()).workingDir}/box.log`;
  // The first line alone is longer than the limit, so reading the file's end begins inside the
  // secret, after its name `uuid=`. Masking by name couldn't find it there, so the rest of that
  // line has to be dropped.
  await platform.files.write(path, new TextEncoder().encode(`uuid=${"hush".repeat(sharedSize / 4)}\nthe end`));
  await app.read(logSharingProvider).shareFile(path);
  const shared = await platform.files.read(device.recorded.shares.at(-1)?.path ?? "");
  expect(new TextDecoder().decode(shared)).toBe("the end");
  app.dispose();
});
