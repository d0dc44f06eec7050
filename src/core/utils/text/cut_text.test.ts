import { expect, test } from "vitest";
import { cutText } from "./cut_text.ts";

test("a cut text has no half characters", () => {
  expect(cutText("ab😀", 3)).toBe("ab");
  expect(cutText("ab😀c", 4)).toBe("ab😀");
});
