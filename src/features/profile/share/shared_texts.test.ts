import { expect, test } from "vitest";
import { qrTextOf } from "./qr_text.ts";
import { sharedFileName } from "./shared_file_name.ts";
import { smsParts } from "./sms_parts.ts";

test.each([
  [160, "a", 1],
  [161, "a", 2],
  [80, "€", 1],
  [81, "€", 2],
  [70, "س", 1],
  [71, "س", 2],
])("%i times %s is %i SMS", (times, letter, parts) => expect(smsParts(letter.repeat(times))).toBe(parts));

test("a QR code holds the text itself if it can, else the shortest that says the same", () => {
  const indented = '{ "id": 9007199254740993,\n  "name": "a  \\" b" }';
  expect(qrTextOf(indented, ["b"])).toBe('{"id":9007199254740993,"name":"a  \\" b"}');
  expect(qrTextOf("a".repeat(650), ["b"])).toBe("a".repeat(650));
  expect(qrTextOf("س".repeat(326), ["bb", "c", "d".repeat(651)])).toBe("c");
  expect(qrTextOf("a".repeat(651), [])).toBeUndefined();
});

test.each([
  ["a/b:c", "a_b_c.txt"],
  ["  ", "profile.txt"],
  ["👪".repeat(60), `${"👪".repeat(40)}.txt`],
])("%s is saved as %s", (name, fileName) => expect(sharedFileName(name, "txt")).toBe(fileName));
