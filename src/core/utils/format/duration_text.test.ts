import { expect, test } from "vitest";
import { durationText } from "./duration_text.ts";

test.each([
  [2000, "0:00:02.000000"],
  [90_061_001.5, "25:01:01.001500"],
  [-1, "0:00:00.000000"],
])("%s ms last %s", (milliseconds, text) => {
  expect(durationText(milliseconds)).toBe(text);
});
