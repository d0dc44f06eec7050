import type { SpeedTestDirection } from "../../../singbox/model/speed_test_direction.ts";

/** What the user wants a batch of speed tests to do. */
export interface SpeedTestPlan {
  readonly direction: SpeedTestDirection;
  /** Megabytes for each proxy and direction. */
  readonly size: number;
  /** How many of the fastest proxies; all when below 1. */
  readonly limit: number;
}

/** How many proxies are tested, out of so many, and what that takes; unknown where their number is. */
export function extentOf({ direction, size, limit }: SpeedTestPlan, count: number | undefined) {
  const isLimited = limit >= 1 && (count === undefined || limit < count);
  const tested = isLimited ? limit : count;
  return {
    isLimited,
    tested,
    megabytes: (tested ?? 1) * size * (tested !== undefined && direction === "both" ? 2 : 1),
  };
}
