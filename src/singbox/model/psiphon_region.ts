/*
 * Maps readable region names to two-letter country codes, plus AUTO, and derives the type, the
 * list of values and the text lookup from that one table.
 */
import type { Translations } from "../../core/localization/translations.ts";

/**
 * The order of the entries is also the order of PsiphonRegion.values.
 */
const codes = {
  auto: "AUTO",
  austria: "AT",
  australia: "AU",
  belgium: "BE",
  bulgaria: "BG",
  canada: "CA",
  switzerland: "CH",
  czechRepublic: "CZ",
  germany: "DE",
  denmark: "DK",
  estonia: "EE",
  spain: "ES",
  finland: "FI",
  france: "FR",
  unitedKingdom: "GB",
  croatia: "HR",
  hungary: "HU",
  ireland: "IE",
  india: "IN",
  italy: "IT",
  japan: "JP",
  latvia: "LV",
  netherlands: "NL",
  norway: "NO",
  poland: "PL",
  portugal: "PT",
  romania: "RO",
  serbia: "RS",
  sweden: "SE",
  singapore: "SG",
  slovakia: "SK",
  unitedStates: "US",
} as const;

export type PsiphonRegion = keyof typeof codes;

/** Where a Psiphon hop leaves the tunnel. */
export const PsiphonRegion = {
  values: Object.keys(codes) as PsiphonRegion[],
  codes,

  present(region: PsiphonRegion, t: Translations): string {
    const code = codes[region].toLowerCase() as Lowercase<(typeof codes)[PsiphonRegion]>;
    // The text for "in" is stored as kIn, so india goes from "IN" to "in" to kIn, while japan goes
    // straight to jp.
    return t.pages.settings.chain.psiphon.regions[code === "in" ? "kIn" : code];
  },
};
