/*
 * Feeds three log lines through followCoreLogs and reads back the logger names and levels that
 * reach the app's log ring.
 */
import { of } from "rxjs";
import { expect, test } from "vitest";
import { logRing } from "../core/logger/log_ring.ts";
import type { CoreClient } from "./core_interface/core_interface.ts";
import { followCoreLogs } from "./follow_core_logs.ts";

test("the core's lines keep their kind and weight in the app's log", async () => {
  const lines = [
    { type: "singbox", level: "panic", message: "one" },
    { type: "core", level: "warn", message: "two" },
    { type: "config", level: "of a newer core", message: "three" },
  ];
  const core = {
    watchLogs: async function* () {
      yield* lines;
    },
  } as unknown as CoreClient;
  const following = followCoreLogs(of(true), () => core);
  // The ring is shared, so a count of 3 holds only if nothing was logged before.
  await expect.poll(() => logRing.length).toBe(3);
  following.unsubscribe();
  // The level "of a newer core" has no entry in `levels` and falls back to info.
  expect(logRing.view(null, "ALL", "").map(({ loggerName, level }) => `${loggerName} ${level}`)).toEqual([
    "core.singbox SHOUT",
    "core.core WARNING",
    "core.config INFO",
  ]);
});
