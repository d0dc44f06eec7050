/*
 * Checks how raw bytes and headers are sorted into kinds, and how long content is cut while its
 * full size stays known.
 */
import { expect, test } from "vitest";
import { type ReceivedHeaders, ReceivedSubscription } from "./received_subscription.ts";

const html = { "Content-Type": "Text/HTML; charset=utf-8" };

// The 600 blanks push `<html>` past the first 512 characters that are searched, so that row is
// "other".
test.each<[string, string, ReceivedHeaders]>([
  ["empty", "\ufeff \n", {}],
  ["html", " <HTML>", {}],
  ["html", "<!-- a --><html>", {}],
  ["html", "<div>", html],
  ["other", "<div>", {}],
  ["other", "vless://a", html],
  ["other", `<?xml?>${" ".repeat(600)}<html>`, {}],
])("%s: %j with %j", (kind, text, headers) => {
  expect(new ReceivedSubscription(new TextEncoder().encode(text), headers).kind).toBe(kind);
});

test("keeps the beginning of a long content, and its size", () => {
  const { text, size, headerLines } = new ReceivedSubscription(new Uint8Array(100_000).fill(65), {
    a: ["1", "2"],
    b: "3",
  });
  expect([text.length, size, headerLines]).toEqual([65_536, 100_000, "a: 1\na: 2\nb: 3"]);
});
