/*
 * Checks how much of a content counts as hidden, judged by its first meaningful line or a locked
 * field.
 */
import { expect, test } from "vitest";
import { protectionOfContent } from "./profile_lock.ts";

/**
 * Puts 90,000 characters before the locked field.
 */
const manyProxies = "{},".repeat(30_000);

test.each([
  ["full", "# title: a\n\n  // more\r\n  kenc://abc\n"],
  ["full", "korvane-enc:abc"],
  ["fields", `\n{"outbounds": [${manyProxies} {"password": {"_enc": "x"}}]}`],
  ["none", '{"name": "the _enc key"}'],
  ["none", "vless://a\nkenc://abc"],
  ["none", "#"],
])("%s: %.40s", (protection, content) => {
  expect(protectionOfContent(content)).toBe(protection);
});
