import { expect, test } from "vitest";
import { EclipseTraffic } from "./eclipse_traffic.ts";

test.each([
  [0n, 0],
  [100n, 0.1],
  [200n, 0.2],
  [1024n, 0.65],
  [3238n, 0.725],
  [102_400n, 1],
  [10n ** 12n, 1],
])("%d bytes per second shine at %d", (speed, level) => {
  expect(EclipseTraffic.level(speed)).toBeCloseTo(level, 3);
});
