import { expect, test } from "vitest";
import { OptionalRange } from "./optional_range.ts";

test.each([
  ["5-10", { min: 5, max: 10 }],
  ["7", { min: 7 }],
  ["a", null],
  ["1-2-3", null],
  ["5-", null],
  ["", null],
])("the range %j", (text, range) => {
  const parsed = OptionalRange.tryParse(text);
  expect(parsed).toEqual(range);
  if (parsed) expect(OptionalRange.format(parsed)).toBe(text);
});
