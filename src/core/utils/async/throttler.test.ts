import { afterEach, expect, test, vi } from "vitest";
import { Throttler } from "./throttler.ts";

afterEach(() => {
  vi.useRealTimers();
});

test("a throttler drops what comes too soon, whatever the time of day", () => {
  vi.useFakeTimers();
  const throttler = new Throttler(1000);
  const ran: string[] = [];
  throttler.call(() => ran.push("first"));
  vi.advanceTimersByTime(1000);
  throttler.call(() => ran.push("too soon"));
  vi.setSystemTime(Date.now() - 3_600_000);
  vi.advanceTimersByTime(1);
  throttler.call(() => ran.push("second"));
  expect(ran).toEqual(["first", "second"]);
});
