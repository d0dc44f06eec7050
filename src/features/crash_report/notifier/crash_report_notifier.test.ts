import { Subject } from "rxjs";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { answerForTest } from "../../../../testing/answer_for_test.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import type { Platform } from "../../../core/platform/platform.ts";
import type { PreferenceValue } from "../../../core/platform/preference_store.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import type { KorvaneCoreService } from "../../../korvanecore/korvane_core_service.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { crashReportNotifierProvider } from "./crash_report_notifier.ts";

let device: DevelopmentDevice;
let platform: Platform;
beforeEach(async () => {
  device = createDevice();
  platform = device.connect();
  await prefer({ intro_completed: true, crash_reports_version: "1.0.0+1" });
});
afterEach(async () => {
  vi.restoreAllMocks();
  await device.close();
});

async function prefer(preferences: Readonly<Record<string, PreferenceValue>>) {
  for (const [key, value] of Object.entries(preferences)) await platform.preferences.write("plain", key, value);
}

/** Such as 2025-01-02T03-04-05, that many seconds ago. */
const stamp = (secondsAgo: number) =>
  new Date(Date.now() - secondsAgo * 1000).toISOString().slice(0, 19).replaceAll(":", "-");

async function leave(path: string, text: string) {
  const file = `${(await platform.files.directories()).workingDir}/${path}`;
  await platform.files.makeDirectory(file.slice(0, file.lastIndexOf("/")));
  await platform.files.write(file, new TextEncoder().encode(text));
  return { isThere: async () => (await platform.files.info(file)) !== null };
}

/** Starts the app, which asks about crashes; each is dismissed at once. */
async function start(change?: (core: KorvaneCoreService) => void) {
  const app = await startForTest(platform);
  const core = app.read(korvaneCoreServiceProvider);
  await core.setup();
  const suspicions = new Subject<void>();
  Object.assign(core.coreInterface, { coreCrashes: suspicions });
  change?.(core);
  const offered: (string | undefined)[] = [];
  answerForTest(app, (dialog) => {
    expect(dialog).toMatchObject({ subject: "crash" });
    offered.push(app.read(crashReportNotifierProvider)?.excerpt?.title);
  });
  app.listen(crashReportNotifierProvider, () => {});
  return { app, offered, suspicions };
}

test("the user is asked about the newest crash, and only once", async () => {
  await leave(`crash_reports/${stamp(600)}/go.log`, "panic: earlier");
  await leave(`app_crashes/${stamp(60)}-123-anr.txt`, "Input dispatching timed out");
  const old = await leave(`app_crashes/${stamp(90_000)}-123-native.txt`, "too old");
  const { app, offered } = await start();
  await expect.poll(() => offered).toEqual(["Input dispatching timed out"]);
  await expect.poll(() => app.read(crashReportNotifierProvider)).toBeNull();
  expect(await old.isThere()).toBe(false);

  const next = await start();
  next.suspicions.next(); // for nothing
  await next.app.read(korvaneCoreServiceProvider).listCrashReports();
  await leave(`crash_reports/${stamp(0)}/go.log`, "panic: later");
  next.suspicions.next();
  await expect.poll(() => next.offered).toEqual(["panic: later"]);
});

test("what an older version left behind is dropped", async () => {
  await prefer({ crash_reports_version: "1.0.0+0" });
  await leave(`crash_reports/${stamp(60)}/go.log`, "panic: of the core");
  const own = await leave(`app_crashes/${stamp(60)}-123-dart.txt`, "an error");
  const { app, offered, suspicions } = await start();
  await expect.poll(() => app.read(Preferences.crashReportsVersion)).toBe("1.0.0+1");
  expect(await own.isThere()).toBe(false);
  await leave(`crash_reports/${stamp(-2)}/go.log`, "panic: of this version");
  suspicions.next();
  await expect.poll(() => offered).toEqual(["panic: of this version"]);
});

test("without an answer from the core, the app's own crashes are still reported", async () => {
  const { setTimeout } = globalThis;
  vi.spyOn(globalThis, "setTimeout").mockImplementation((run, wait = 0) => setTimeout(run, wait / 1000));
  await leave(`app_crashes/${stamp(60)}-123-native.txt`, "SIGSEGV");
  const asked = vi.fn().mockRejectedValue(new Error("dead"));
  const { offered } = await start((core) => Object.assign(core, { listCrashReports: asked }));
  await expect.poll(() => offered).toEqual(["SIGSEGV"]);
  expect(asked).toHaveBeenCalledTimes(3);
});
