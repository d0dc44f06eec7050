import { expect, test } from "vitest";
import { decodeTextBytes, safeDecodeBase64 } from "./decode_text.ts";

test("bytes from anywhere become text", () => {
  expect(decodeTextBytes(Uint8Array.of(0xef, 0xbb, 0xbf, 0x61, 0xff, 0x62))).toBe("a\ufffdb");
});

test.each([
  ["dmxlc3M6Ly/Dvw==", "vless://ÿ"],
  ["dmxl\r\nc3M6Ly_Dvw", "vless://ÿ"],
  ["dmxlc3M6Ly/Dvw=\n=\n", "vless://ÿ"],
  ["YQ==\nYg==", "YQ==\nYg=="],
  ["c3M6Ly9h\nc3M6Ly9i", "c3M6Ly9h\nc3M6Ly9i"], // two links that need no padding
  ["c3M6Ly9h\nYmNk", "ss://abcd"],
  ["vless://a", "vless://a"],
  ["test", "test"],
])("%j is read as %j", (text, decoded) => {
  expect(safeDecodeBase64(text)).toBe(decoded);
});
