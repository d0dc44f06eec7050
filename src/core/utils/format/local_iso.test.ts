import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { parseIso, toLocalIso } from "./local_iso.ts";

beforeEach(() => {
  vi.stubEnv("TZ", "Asia/Tehran");
});
afterEach(() => {
  vi.unstubAllEnvs();
});

test.each([
  ["2025-01-02T15:04:05.123456", "2025-01-02T15:04:05.123"],
  ["2025-01-02T11:34:05Z", "2025-01-02T15:04:05.000"],
  ["2025-01-02 15:04", "2025-01-02T15:04:00.000"],
  ["2025-01-02", "2025-01-02T00:00:00.000"],
  ["2025-02-31", undefined],
  ["2025-01-02T25:00", undefined],
  ["1", undefined],
  ["", undefined],
])("%s is the local time %s", (text, local) => {
  const date = parseIso(text);
  expect(date ? toLocalIso(date) : undefined).toBe(local);
});
