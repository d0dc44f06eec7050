/*
 * Checks which core options `profileOverride` derives from a subscription's headers and the user's
 * own choices. Each case goes through `override`, which parses the JSON again, so the order of
 * keys doesn't matter.
 */
import { expect, test } from "vitest";
import type { ProfileHeaders } from "../model/profile_entity.ts";
import type { UserOverride } from "../model/user_override.ts";
import { profileOverride } from "./profile_override.ts";

/**
 * What remains without headers or choices: keep-top falls back to 5, and quick is on unless the
 * user turns it off.
 */
const always = { "keep-top": 5, "keep-top-quick": true };
const override = (headers: ProfileHeaders | null, own: UserOverride | null = null) =>
  JSON.parse(profileOverride({ populatedHeaders: headers, userOverride: own }));

test("a profile that asks for nothing keeps its best proxies", () => {
  expect(override(null)).toEqual(always);
});

const warp = { "chain-status": "extra_security", "extra-security": { mode: "warp_auto" } };
const fragment = { "enable-fragment": true, "fragment-size": "10-20", "fragment-sleep": "5-10" };
// A value that doesn't fit is dropped, not passed on. "10-20,5-10" has two parts where three are
// needed, and a keep-top of "0" falls back to 5. The test address comes out normalized, the ipinfo
// one as it was sent.
test.each<[name: string, value: string | string[], options: object]>([
  ["extra-security", " warp ", warp],
  ["extra-security", "WARP", {}],
  ["extra-security", "constructor", {}],
  ["fragment", "tlshello,10-20, 5-10", { "tls-tricks": fragment }],
  ["fragment", "10-20,5-10,1", { "tls-tricks": fragment }],
  ["fragment", "10-20,5-10", {}],
  ["fragment", "tlshello,all,5-10", {}],
  ["block-quic", "Off", { "block-quic": false }],
  ["block-quic", "on", {}],
  ["keep-top", "-1", { "keep-top": -1 }],
  ["keep-top", "0", {}],
  ["keep-top", "3 best", {}],
  ["connection-test-url", "HTTPS://Test.example/204", { "connection-test-url": "https://test.example/204" }],
  ["connection-test-url", "ftp://test.example/204", {}],
  ["ipinfo-url", "https://ip.example", { "ipinfo-url": "https://ip.example" }],
  ["ipinfo-url", "file:///etc/passwd", {}],
  ["ipinfo-url", ["https://a.example/", "https://b.example/"], {}],
  ["profile-title", "Home", {}],
])("the header %s: %j asks for %j", (name, value, options) => {
  expect(override({ [name]: value })).toEqual({ ...always, ...options });
});

test("the user's choices win over the subscription's", () => {
  const headers = { "extra-security": "warp", fragment: "10-20,5-10,1", "keep-top": "9", "keep-top-pinned": "A" };
  // The user's fragment switch also discards the header's sizes. The empty pinned list is left
  // out, and the header of that name is not consulted.
  const own: UserOverride = {
    extraSecurity: "psiphon",
    enableFragment: true,
    keepTop: 2,
    keepTopQuick: false,
    keepTopFirstFound: true,
    keepTopCountries: ["de"],
    keepTopPinned: [],
    keepTags: ["A"],
  };
  expect(override(headers, own)).toEqual({
    "chain-status": "extra_security",
    "extra-security": { mode: "psiphon" },
    "tls-tricks": { "enable-fragment": true },
    "keep-top": 2,
    "keep-top-first-found": true,
    "keep-top-countries": ["de"],
    "keep-tags": ["A"],
  });
});
