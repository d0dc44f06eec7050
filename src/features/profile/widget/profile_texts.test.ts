import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { english } from "../../../core/localization/translations.ts";
import { remainingText } from "../model/remaining_text.ts";
import { updatedAgo } from "./updates/profile_updated_ago.tsx";

const minute = 60_000;
const day = 1440 * minute;
const now = Date.now();

beforeEach(() => {
  vi.useFakeTimers({ now });
});
afterEach(() => {
  vi.useRealTimers();
});

test.each([
  [0, 10, "Expired"],
  [day - 1, 10, "Out of quota"],
  [day - 1, 9, "0 days remaining"],
  [2 * day - 1, 9, "1 day remaining"],
  [366 * day - 1, 9, "365 days remaining"],
  [366 * day, 9, "Unlimited"],
])("a subscription with %i ms left that has used %i of 10 bytes: %s", (left, download, text) => {
  const subInfo = { upload: 0, download, total: 10, expire: new Date(now + left) };
  expect(remainingText(english, subInfo).text).toBe(text);
});

test.each([
  [-minute, "now", "Updated just now"],
  [minute - 1, "now", "Updated just now"],
  [61 * minute, "1h", "Updated 1 hour ago"],
  [47 * 60 * minute, "1d", "Updated 1 day ago"],
])("a profile that was updated %i ms ago: %s", (ago, short, long) => {
  expect(updatedAgo(english, new Date(now - ago))).toEqual({ short, long });
});
