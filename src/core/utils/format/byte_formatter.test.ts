import { expect, test } from "vitest";
import { ByteFormatter } from "./byte_formatter.ts";

test.each([
  [undefined, "0 B"],
  [-5, "0 B"],
  [1023, "1023 B"],
  [1024, "1 KiB"],
  [1_048_575, "1 MiB"],
  [1_572_864n, "1.5 MiB"],
  [2 ** 80, "1 YiB"],
  [2 ** 91, "2048 YiB"],
])("%s bytes are %s", (bytes, text) => {
  expect(ByteFormatter.size(bytes)).toBe(text);
});

test("a plan's traffic is given in one unit", () => {
  expect(ByteFormatter.sizeOf(2 ** 29, 12.5 * 2 ** 30)).toBe("0.5 GiB / 12.5 GiB");
});
