import type { OutboundInfo } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import type { ProfileProxy } from "../../profile/model/profile_proxy.ts";
import { type Tally, tallyOf } from "../model/proxy_kinds.ts";
import { regionOf } from "../model/tag_labels.ts";
import { countryName, countryNames } from "./country_names.ts";

/** On offer whether or not the profile has proxies there. */
const preferredCountries = ["DE", "GB", "FR", "US", "CA", "NL", "TR"];

const maxHits = 30;

/** How many proxies each country has; of those with equally many the preferred ones come first. */
export function countryTally(proxies: readonly ProfileProxy[], running: ReadonlyMap<string, OutboundInfo>): Tally {
  const tally = tallyOf(proxies.flatMap(({ tag }) => regionOf(tag, running.get(tag)) ?? []));
  const place = (code: string) => preferredCountries.indexOf(code) + 1 || Number.POSITIVE_INFINITY;
  return tally.toSorted(([a, countOfA], [b, countOfB]) => countOfB - countOfA || comparePlaces(place(a), place(b)));
}

const comparePlaces = (a: number, b: number) => (a === b ? 0 : a - b);

/** The countries that a menu lists: those of the profile and the preferred ones, or what the search finds among all. */
export function listedCountries(tally: Tally, chosen: Iterable<string>, search: string): readonly string[] {
  const usual = new Set([...tally.map(([code]) => code), ...preferredCountries]);
  const query = search.trim().toLowerCase();
  if (query === "") return [...new Set([...[...chosen].filter((code) => !usual.has(code)), ...usual])];
  const isHit = (code: string) =>
    code.toLowerCase() === query ||
    countryName(code).toLowerCase().includes(query) ||
    (query === "uk" && code === "GB");
  return [...new Set([...usual, ...Object.keys(countryNames)])].filter(isHit).slice(0, maxHits);
}
