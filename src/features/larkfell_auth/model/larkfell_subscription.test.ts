import { expect, it } from "vitest";
import { LarkfellSubscription } from "./larkfell_subscription.ts";

it.for([
  [
    { trafficGB: 100, trafficUsedGB: 12.5, endDate: "2025-01-05T20:07:30Z" },
    "12.50 / 100 GB",
    "2025-01-06 05:07 (JST)",
  ],
  [{ trafficGB: 50, endDate: "9999-12-31T23:59:59Z" }, "50 GB", "10000-01-01 08:59 (JST)"],
  [{ trafficUsedGB: 3 }, "—", "—"],
] as const)("%j reads as %s until %s", ([json, traffic, end]) => {
  const subscription = LarkfellSubscription.fromJson(json);
  expect(LarkfellSubscription.trafficLabel(subscription)).toBe(traffic);
  expect(LarkfellSubscription.endLabel(subscription)).toBe(end);
});
