import { join } from "node:path";
import { afterAll, expect, test } from "vitest";
import { createDevice } from "../../../host/device/create_device.ts";
import { openLogFile } from "./log_file.ts";
import { appLogger, loggerOf } from "./logger.ts";

const device = createDevice();
afterAll(() => device.close());

test("the file has the end of its former self and all errors of this run", async () => {
  const { files } = device.connect();
  const path = join((await files.directories()).workingDir, "app.log");
  await files.write(path, new TextEncoder().encode(`old${"x".repeat(2 ** 20)}end\n`));

  appLogger("Db").error("before the file was open");
  appLogger("Db").warning("no error");
  await openLogFile(files, path);
  loggerOf("core.singbox").error("no route");
  appLogger("Db").fatal("afterwards");

  const text = new TextDecoder().decode(await files.read(path));
  expect(text).toMatch(
    /^x+end\n--- started \S+Z ---\n\S+ \[ERROR\] \[app\.Db\] before the file was open.*\n +at [\s\S]*\n\S+ \[ERROR\] \[core\.singbox\] no route\n\S+ \[FATAL\] \[app\.Db\] afterwards.*\n +at /,
  );
  expect(text.indexOf("end")).toBe(262_144 - 4);
  expect(text).not.toContain("no error");
});
