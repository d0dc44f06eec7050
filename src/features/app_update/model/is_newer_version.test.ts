import { expect, it } from "vitest";
import { isNewerVersion } from "./is_newer_version.ts";

it.each([
  ["1.10.0", "1.9.2", true],
  ["1.2.3.1", "1.2.3", true],
  ["2", "1.9", true],
  ["1.2.0", "1.2", false],
  ["1.2.3+46", "1.2.3", false],
  ["1.9.9", "2.0.0", false],
  ["Varies with device", "1.0.0", false],
])("%s is newer than %s: %s", (version, than, isNewer) => {
  expect(isNewerVersion(version, than)).toBe(isNewer);
});
