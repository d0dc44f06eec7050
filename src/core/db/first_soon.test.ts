/*
 * Checks that a silent storage is given up, but not one whose answer was held up by a blocked
 * thread.
 */
import { stat } from "node:fs/promises";
import { defer, NEVER } from "rxjs";
import { afterEach, expect, test, vi } from "vitest";
import { firstSoon } from "./first_soon.ts";

afterEach(() => void vi.useRealTimers());

test("a storage that doesn't answer is given up after 5 s", async () => {
  vi.useFakeTimers();
  const given = expect(firstSoon(NEVER)).rejects.toThrow("the storage doesn't answer");
  // The fifth tick comes at 5000 ms, and the zero delay after it needs one more timer.
  await vi.advanceTimersByTimeAsync(5001);
  await given;
});

test("the time in which the page stands still isn't the storage's", async () => {
  const answer = firstSoon(defer(async () => [await stat("."), await stat(".")]));
  // Blocks the thread for 5.1 s, as nothing wakes it.
  Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 5100);
  expect(await answer).toHaveLength(2);
});
