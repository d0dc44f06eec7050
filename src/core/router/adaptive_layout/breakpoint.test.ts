import { expect, test } from "vitest";
import { breakpointOf } from "./breakpoint.ts";

test.each([
  [599, 900, false, "mobile"],
  [600, 900, false, "tablet"],
  [839, 600, false, "tablet"],
  [840, 600, false, "desktop"],
  [900, 700, true, "mobile"],
  [1200, 800, true, "desktop"],
  [900, 500, true, "desktop"],
  [400, 900, true, "mobile"],
])("%i × %i, foldable: %s, is %s", (width, height, isFoldable, breakpoint) => {
  expect(breakpointOf(width, height, isFoldable)).toBe(breakpoint);
});
