/*
 * Checks text and color at the limits: exactly 2 megabits is already a warning, exactly 10 a
 * success.
 */
import { expect, it } from "vitest";
import { formatMbps, uploadSpeedColor } from "./speed_text.ts";

it.for([
  [31_250n, "0.250", "error"],
  [250_000n, "2.0", "warning"],
  [1_250_000n, "10", "success"],
  [1_312_500n, "11", "success"],
] as const)("%i bytes in a second are %s megabits", ([speed, text, color]) => {
  expect([formatMbps(speed), uploadSpeedColor(speed)]).toEqual([text, color]);
});
