/*
 * Checks what is read from a proxy's tag and type: the country of its first flag, the region and
 * the protocol's name.
 */
import { expect, it } from "vitest";
import { countryOf, flagOf, protocolName, regionOf } from "./tag_labels.ts";

// A lone regional indicator is no flag, and of three in a row the first two count.
it.each([
  ["⚡ Berlin 🇩🇪 → 🇫🇷 § 4", "DE"],
  ["🇦 Alpha 🇳🇱", "NL"],
  ["🇺🇸🇬", "US"],
  ["Berlin 🇩", undefined],
  ["", undefined],
])("finds the first flag of %j", (tag, country) => {
  expect(countryOf(tag)).toBe(country);
});

it("makes flags, and takes a measured country for truer than a flag", () => {
  expect(["de", "DEU", ""].map(flagOf)).toEqual(["🇩🇪", undefined, undefined]);
  const running = (countryCode: string) => ({ ipinfo: { countryCode } }) as Parameters<typeof regionOf>[1];
  // "FRA" and the empty code don't have two letters, so the flag in the tag decides.
  expect(["fr", "", "FRA"].map((code) => regionOf("🇩🇪 Berlin", running(code)))).toEqual(["FR", "DE", "DE"]);
});

it.each([
  ["ikev2-client", "IKEv2"],
  ["VMESS", "VMESS"],
  ["sudoku", "Sudoku"],
  ["unknown", "Unknown"],
  ["", "?"],
])("calls %j %j", (type, name) => {
  expect(protocolName(type)).toBe(name);
});
