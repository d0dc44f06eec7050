import type { OutboundInfo } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { type ProfileProxy, transportName } from "../../profile/model/profile_proxy.ts";
import { knownDelay } from "../model/outbound_info_card.ts";
import { tallyOf } from "../model/proxy_kinds.ts";
import { protocolName, regionOf } from "../model/tag_labels.ts";

/** Whether a proxy answers, as far as anybody knows, or has not even been loaded by the running core. */
export type CandidateStatus = "answering" | "paused";

/** A proxy of a profile that the user can pick, by what it can be found. */
export interface Candidate {
  readonly tag: string;
  /** As the running core knows it, if it does. */
  readonly info: OutboundInfo | undefined;
  /** None for a proxy that was not tested or didn't answer. */
  readonly status: CandidateStatus | undefined;
  readonly protocol: string;
  readonly transport: string | undefined;
  /** A country's code, the name of a group of countries, or `otherRegions`. */
  readonly region: string;
}

/** The codes of the countries in each group. */
export type RegionGroups = ReadonlyMap<string, readonly string[]>;

/** Where proxies are of which nobody knows the country. */
export const otherRegions = "*";

export function candidatesOf(proxies: readonly ProfileProxy[], running: ReadonlyMap<string, OutboundInfo>) {
  const countries = proxies.map(({ tag }) => regionOf(tag, running.get(tag)));
  const regionGroups = groupSmallCountries(countries.flatMap((code) => code ?? []));
  const groupOf = new Map([...regionGroups].flatMap(([name, codes]) => codes.map((code) => [code, name])));
  const candidates = proxies.map(({ tag, type, transport }, index): Candidate => {
    const country = countries[index] ?? otherRegions;
    const info = running.get(tag);
    return {
      tag,
      info,
      status: running.size === 0 || (info && knownDelay(info)) ? "answering" : info ? undefined : "paused",
      protocol: protocolName(type),
      transport: transport && transportName(transport),
      region: groupOf.get(country) ?? country,
    };
  });
  return { candidates, regionGroups };
}

/** Countries with one or two proxies would make a long list: four share a place in it. */
function groupSmallCountries(countries: readonly string[]): RegionGroups {
  const small = tallyOf(countries).flatMap(([code, count]) => (count < 3 ? code : []));
  const groups = Array.from({ length: Math.ceil(small.length / 4) }, (_, index) =>
    small.slice(index * 4, index * 4 + 4),
  );
  return new Map(groups.map((codes, index) => [`+${index}`, codes]));
}
