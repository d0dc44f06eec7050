import { expect, test } from "vitest";
import { maskLink } from "./mask_link.ts";

test.each([
  ["get https://me:p@ss@a.example:8443/s?token=1&b=2#Home failed", "get https://***@a.example:8443/s?***#Home failed"],
  ["vless://uuid@a.example?sni=b,trojan://secret@b.example", "vless://***@a.example?***"],
  ["korvane://import/https://me:pass@a.example/s?t=1", "korvane://import/https://***@a.example/s?***"],
  ["korvane://import/https%3A%2F%2Fme%3Apass%40a.example", "korvane://import/https%3A%2F%2F***"],
  ["parse vmess://eyJhZGQiOiJhIn0=: refused", "parse vmess://***: refused"],
  ["can't open korvane-enc:S0UAb_c=, kenc://S0UAb-c", "can't open korvane-enc:***, kenc://***"],
  ["launching [https://a.example/s?list[]=1]", "launching [https://a.example/s?***]"],
  ["launching [mailto:a@b.example?subject=x&body=(a)%20secret]", "launching [mailto:a@b.example?***]"],
  ["is it me@a.example? (see https://a.example/@me)", "is it me@a.example? (see https://a.example/@me)"],
])("%s", (text, masked) => {
  expect(maskLink(text)).toBe(masked);
});
