/*
 * Pins down what withDetails derives from a subscription's headers, its address, its content and
 * the user's own choices: traffic, update interval, links and name. The rows about headers and
 * addresses pass an empty content, while the last table starts from a local profile without a name
 * and lets the content supply one.
 */
import { expect, test } from "vitest";
import type { LocalProfileEntity, ProfileHeaders, RemoteProfileEntity } from "../model/profile_entity.ts";
import { SubscriptionInfo } from "../model/subscription_info.ts";
import type { UserOverride } from "../model/user_override.ts";
import { withDetails } from "./subscription_details.ts";

const local: LocalProfileEntity = {
  type: "local",
  id: "a",
  active: true,
  name: "",
  lastUpdate: new Date(0),
  populatedHeaders: null,
  userOverride: null,
  pinned: false,
};
const remote: RemoteProfileEntity = {
  ...local,
  type: "remote",
  url: "https://vpn.example/",
  options: null,
  subInfo: null,
  webPageUrl: null,
  supportUrl: null,
};
const read = (populatedHeaders: ProfileHeaders, userOverride: UserOverride | null = null) =>
  withDetails({ ...remote, populatedHeaders, userOverride }, "");

const { never, unlimited } = SubscriptionInfo;
// Fractions are cut off and huge amounts capped, so 1.9 becomes 1 and 1e30 the largest safe
// integer. A total of zero or less means unlimited. The expiry counts seconds, hence 2000000000
// turns into 2_000_000_000_000 milliseconds. A missing field, a negative upload, a hexadecimal
// number or a capitalised key voids the whole header.
test.each([
  ["upload=1; download=2; total=3; expire=2000000000", [1, 2, 3, new Date(2_000_000_000_000)]],
  ["upload=1.9;download=2e3;total=1e30;expire=5", [1, 2000, Number.MAX_SAFE_INTEGER, never]],
  ["expire=; total=0; download=0; upload=0", [0, 0, unlimited, never]],
  ["upload=1; download=2; total=-3; expire=99999999999999999999", [1, 2, unlimited, never]],
  ["upload=1; download=2; total=3", null],
  ["upload=-1; download=2; total=3; expire=4", null],
  ["upload=0x10; download=2; total=3; expire=4", null],
  ["Upload=1; download=2; total=3; expire=4", null],
])("the traffic in %j", (header, info) => {
  const { subInfo } = read({ "subscription-userinfo": header });
  expect(subInfo && [subInfo.upload, subInfo.download, subInfo.total, subInfo.expire]).toEqual(info);
});

// The header counts only as a whole number of hours above zero and is capped at 8760, which is 365
// days. The user's own 100_000 isn't capped, an own 0 leaves the header's 24 in force, and
// switching updates off beats both.
test.each<[header: string, own: UserOverride, hours: number | undefined]>([
  [" 24 ", {}, 24],
  ["24h", {}, undefined],
  ["1.5", {}, undefined],
  ["0", {}, undefined],
  ["100000", {}, 8760],
  ["24", { updateInterval: 100_000 }, 100_000],
  ["24", { updateInterval: 0 }, 24],
  ["24", { updateInterval: 5, isAutoUpdateDisable: true }, undefined],
])("the update interval %j with the choices %j is %s hours", (header, own, hours) => {
  const { options } = read({ "profile-update-interval": header }, own);
  // The interval is kept in milliseconds, 24 hours being 86_400_000; the && lets undefined through
  // where a product would be NaN.
  expect(options?.updateInterval).toBe(hours && hours * 3_600_000);
});

test("only web addresses become links that the user can open", () => {
  const headers = { "profile-web-page-url": "https://vpn.example/me", "support-url": "javascript:alert(1)" };
  expect(read(headers)).toMatchObject({ webPageUrl: "https://vpn.example/me", supportUrl: null });
});

// A source that can't be decoded gives way to the next: "base64:!" to the file name, %ZZ to the
// plain filename. The emoji takes two UTF-16 units, so the long title ends before it, at 199
// letters, instead of keeping half. Credentials and queries in the address must not show up in the
// name.
test.each<[url: string, headers: ProfileHeaders, name: string]>([
  ["https://a.example/s", { "profile-title": `base64:${btoa("Hello")}` }, "Hello"],
  ["https://a.example/s", { "profile-title": "=?UTF-8?B?2LPZhNin2YU=?= World" }, "سلام World"],
  ["https://a.example/s", { "profile-title": "=?utf-8?q?100%_of_=D8=B3?=" }, "100% of س"],
  ["https://a.example/s", { "profile-title": "=?utf-8?Q?=FF?=" }, "=?utf-8?Q?=FF?="],
  ["https://a.example/s", { "profile-title": "base64:!", "content-disposition": 'a; filename="W.yaml"' }, "W.yaml"],
  ["https://a.example/s", { "content-disposition": "a; filename=\"W\"; filename*=UTF-8''%D8%B3" }, "س"],
  ["https://a.example/s", { "content-disposition": "a; filename=\"W\"; filename*=UTF-8''%ZZ" }, "W"],
  ["https://a.example/s", { "profile-title": ["A", "B"], "content-disposition": "a; filename=W" }, "s"],
  ["https://a.example/s", { "profile-title": `${"a".repeat(199)}😀 and so on` }, "a".repeat(199)],
  ["https://a.example/s/#%D8%AE%D8%A7%D9%86%D9%87%201", {}, "خانه 1"],
  ["https://a.example/s/#100%", {}, "100%"],
  ["https://a.example/s#%20", {}, "s"],
  ["https://me:pw@a.example/sub.yaml?token=1", {}, "sub"],
  ["https://a.example/sub?next=/secret", {}, "sub"],
  ["https://me:pw@a.example", {}, "a.example"],
  ["https://a.example/", {}, "Remote Profile"],
  ["kenc://c2VjcmV0", {}, "Remote Profile"],
])("%s with %j is named %s", (url, populatedHeaders, name) => {
  expect(withDetails({ ...remote, url, populatedHeaders }, "").name).toBe(name);
});

// The first link is named by its fragment, decoded and cut before " -> ", except that vmess
// ignores its fragment. "constructor" is there because plain objects inherit a property of that
// name, which a careless label lookup would return.
test.each([
  ["# a comment\nvless://id@a.example#Office%20%231 -> relay\r\nss://b#B", "Office #1"],
  ["vmess://e30=#Home", "VMess"],
  ["hy2://a.example:443", "Hysteria2"],
  ["naive+https://a.example", "Naive"],
  ["constructor://a.example", "Constructor"],
  ["[Interface]\nPrivateKey = a", "WireGuard"],
  ["client\nremote a.example 1194\n<ca>\n</ca>", "OpenVPN"],
  ['{ "outbounds": [] }', "Unknown"],
])("a content such as %j is named %s", (content, name) => {
  expect(withDetails(local, content).name).toBe(name);
  // A name that the profile already has wins over the content.
  expect(withDetails({ ...local, name: "Mine" }, content).name).toBe("Mine");
});
