/*
 * Checks the order of the country tally and what the country menu lists for various searches.
 */
import { create } from "@bufbuild/protobuf";
import { expect, test } from "vitest";
import { OutboundInfoSchema } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { countryTally, listedCountries } from "./countries.ts";

test("countries are counted by where the traffic comes out, the preferred ones first among equals", () => {
  // The exit country "fr" overrides the flag in the last tag, which makes FR 3, and "anywhere"
  // counts for no country. AR and BR aren't preferred, so they keep the order of `tallyOf`.
  const tags = ["🇧🇷 1", "🇦🇷 1", "🇺🇸 1", "🇩🇪 1", "🇫🇷 1", "🇫🇷 2", "anywhere", "🇮🇷 1"];
  const proxies = tags.map((tag) => ({ tag, type: "vless", transport: "tcp" }));
  const running = new Map([["🇮🇷 1", create(OutboundInfoSchema, { ipinfo: { countryCode: "fr" } })]]);
  const tally = countryTally(proxies, running);
  expect(tally.map((entry) => entry.join(" "))).toEqual(["FR 3", "DE 1", "US 1", "AR 1", "BR 1"]);
});

test.each([
  ["", "JP SE QQ DE GB FR US CA NL TR"],
  [" UK ", "GB UA"],
  ["fr", "FR CF GF PF TF MF ZA"],
  ["Germ", "DE"],
  ["qq", "QQ"],
  ["nowhere", ""],
])("a search for %j lists %j", (search, codes) => {
  // JP is chosen but neither in the profile nor preferred, so an empty search lists it first.
  const profile = [
    ["SE", 4],
    ["QQ", 1],
  ] as const;
  expect(listedCountries(profile, ["JP", "SE"], search).join(" ")).toBe(codes);
});
