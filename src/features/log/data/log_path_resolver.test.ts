import { afterAll, expect, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { logPathResolverProvider } from "./log_path_resolver.ts";

const device = createDevice();
afterAll(() => device.close());

test("the newest crash of the core is found", async () => {
  const platform = device.connect();
  const paths = (await startForTest(platform)).read(logPathResolverProvider);
  const { workingDir } = await platform.files.directories();
  const found = async () => (await paths.coreCrashFile())?.slice(workingDir.length + 1) ?? null;
  const write = async (path: string, text = "panic") => {
    const file = `${workingDir}/${path}`;
    await platform.files.makeDirectory(file.slice(0, file.lastIndexOf("/")));
    await platform.files.write(file, new TextEncoder().encode(text));
  };

  await write("CrashReport-.log", "");
  expect(await found()).toBeNull();
  await write("CrashReport-.log");
  await write("crash_reports/go.log");
  expect(await found()).toBe("CrashReport-.log");
  await write("crash_reports/2025-01-02T03-04-05/go.log");
  await write("crash_reports/2025-01-03T03-04-05/other.log");
  expect(await found()).toBe("crash_reports/2025-01-02T03-04-05/go.log");
  await write("crash_reports/2025-01-10T03-04-05/go.log", "");
  expect(await found()).toBe("crash_reports/2025-01-10T03-04-05/go.log");
});
