import { expect, test } from "vitest";
import { LinkParser } from "./link_parser.ts";
import { normalizeUrlHost } from "./normalize_url_host.ts";

test.each<[string, string | null, string?]>([
  ["https://Ex.com:443/A?b#c", "https://Ex.com:443/A?b#c"],
  [" https://a.example/s?name=My%20VPN\n", "https://a.example/s?name=My%20VPN", "My VPN"],
  ["https://sub.example/c?url=https%3A%2F%2Fa.example", "https://sub.example/c?url=https%3A%2F%2Fa.example"],
  ["https://пример.рф/Путь", "https://xn--e1afmkfd.xn--p1ai/Путь"],
  ["https://u:p@%D0%BF%D1%80%D0%B8%D0%BC%D0%B5%D1%80.%D1%80%D1%84:8443", "https://u:p@xn--e1afmkfd.xn--p1ai:8443"],
  ["korvane://import/https://a.example/s?url=x&name=n#Home", "https://a.example/s?url=x&name=n#Home"],
  ["sing-box://import/https%3A%2F%2Fa.example%2F%2541", "https://a.example/%41"],
  ["clash://install-config?url=https%3A%2F%2Fa.example%2Fs&name=My VPN", "https://a.example/s", "My VPN"],
  ["https://a.example/s?t=1#Мой%20VPN 100% #1 ", "https://a.example/s?t=1#Мой%20VPN%20100%25%20#1"],
  ["clash://install-config?url=https%3A%2F%2Fa.example%2Fs%23My%20VPN", "https://a.example/s#My%20VPN"],
  ["https://a.example/s #Home", null],
  ["https://a.example/s#Home trojan://secret@b.example:443", null],
  ["https://a.example/s#My VPN\nhttps://b.example", null],
  ["https://a.example\nhttps://b.example", null],
  ["clash://x?url=https://a.example\nhttps://b.example", null],
  ["korvane://import/%zz", null],
  ["korvane://import/file:///etc/hosts", null],
  ["https:///a.example", null],
  ["vless://id@a.example:443", null],
  ["", null],
])("%j leads to %s", (text, url, name = "") => {
  expect(LinkParser.parse(text)).toEqual(url && { url, name });
});

test("only a host that servers don't know is rewritten", () => {
  for (const url of ["HTTP://A.example:80", "https://[::1]/é", "https://%00/", "http://a%2Fb/", "é.example", "x"]) {
    expect(normalizeUrlHost(url)).toBe(url);
  }
});

test("a shared link carries the profile's name", () => {
  expect(LinkParser.generateSubShareLink("https://Ex.com:443/s?a=b#old", "Home & away")).toBe(
    "https://Ex.com:443/s?a=b#Home%20%26%20away",
  );
  expect(LinkParser.generateSubShareLink("no link", "Home")).toBe("");
});
