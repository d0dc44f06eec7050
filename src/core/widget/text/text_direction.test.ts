import { expect, test } from "vitest";
import { textDirection } from "./text_direction.ts";

test.each([
  ["", undefined],
  ["Home", "ltr"],
  ["خانه", "rtl"],
  ["203.0.113.7", "ltr"],
  ["سرور Germany", "rtl"], // half of the words
  ["my old سرور", "ltr"],
  ["1. خانه", "rtl"],
])("%j reads %s", (text, direction) => {
  expect(textDirection(text)).toBe(direction);
});
