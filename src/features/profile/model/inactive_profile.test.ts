/*
 * Checks which subscriptions count as inactive and why, at a frozen time and with one profile per
 * row. Each row overrides parts of a working remote profile.
 */
import { afterEach, expect, test, vi } from "vitest";
import { findInactiveProfiles } from "./inactive_profile.ts";
import type { ProfileEntity } from "./profile_entity.ts";

const now = new Date(2026, 5, 10);
const before = (seconds: number) => new Date(now.getTime() - seconds * 1000);
const threeDays = 259_200;
/**
 * Ends one second from now with 9 of 10 used, so a download of 9 uses up the traffic.
 */
const plan = { upload: 1, download: 8, total: 10, expire: before(-1) };

afterEach(() => {
  vi.useRealTimers();
});

// Exactly three days of failing are enough, one second less is not, and an update after the first
// failure clears it.
test.each<[string, object, Date | undefined, object[]]>([
  ["has time and traffic left", { subInfo: plan }, undefined, []],
  [
    "ended, whatever traffic is left",
    { subInfo: { ...plan, download: 9, expire: now } },
    undefined,
    [{ reason: "expired", since: now }],
  ],
  ["has no traffic left", { subInfo: { ...plan, download: 9 } }, undefined, [{ reason: "noTraffic" }]],
  ["fails for three days", {}, before(threeDays), [{ reason: "updateFailing", since: before(threeDays) }]],
  ["fails for less", {}, before(threeDays - 1), []],
  ["was updated since it failed", { lastUpdate: before(1) }, before(threeDays), []],
  ["has no link", { type: "local" }, before(threeDays), []],
])("a profile that %s", (_, profile, failingSince, expected) => {
  // The check for three days reads Date.now(), so the clock must stand still at `now`.
  vi.useFakeTimers({ now });
  const subscription = { id: "a", type: "remote", subInfo: null, lastUpdate: before(threeDays * 2), ...profile };
  const inactive = findInactiveProfiles(
    [subscription as ProfileEntity],
    new Map(failingSince && [["a", failingSince]]),
    [],
  );
  expect(inactive).toMatchObject(expected);
  expect(inactive).toHaveLength(expected.length);
});
