/*
 * Checks how many proxies a plan tests and the megabytes that takes. A limit of 50 for 30 proxies
 * tests 30, and 30 × 10 MB × 2 directions make 600.
 */
import { expect, it } from "vitest";
import { extentOf, type SpeedTestPlan } from "./speed_test_plan.ts";

// With neither a limit nor a count, the figure is that of one proxy in one direction.
it.each<[SpeedTestPlan, number | undefined, { tested: number | undefined; megabytes: number }]>([
  [{ direction: "both", size: 10, limit: 50 }, 30, { tested: 30, megabytes: 600 }],
  [{ direction: "upload", size: 10, limit: 20 }, 30, { tested: 20, megabytes: 200 }],
  [{ direction: "both", size: 1, limit: 20 }, undefined, { tested: 20, megabytes: 40 }],
  [{ direction: "download", size: 5, limit: 0 }, undefined, { tested: undefined, megabytes: 5 }],
])("tells what %o of %s proxies takes", (plan, count, expected) => {
  expect(extentOf(plan, count)).toMatchObject(expected);
});
