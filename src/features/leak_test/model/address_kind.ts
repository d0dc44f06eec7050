import { IpGeo } from "./ip_geo.ts";
import type { LeakVerdict } from "./leak_verdict.ts";

/** How an address that a test saw relates to the user. */
export type AddressKind = "proxy" | "publicDns" | "configuredDns" | "yours" | "yourCountry" | "other";

export interface ClassifiedAddress {
  readonly geo: IpGeo;
  readonly kind: AddressKind;
}

export const verdictOfKind: Readonly<Record<AddressKind, LeakVerdict>> = {
  proxy: "safe",
  publicDns: "safe",
  configuredDns: "safe",
  yours: "leak",
  yourCountry: "leak",
  other: "unsure",
};

/** The networks of the large public DNS operators. */
const publicDnsNetworks: readonly number[] = [13335, 15169, 19281, 42, 36692];

/** What is known about the user when an address is judged. */
export interface Surroundings {
  readonly exits: readonly IpGeo[];
  /** Where the user seems to be. */
  readonly countries: ReadonlySet<string>;
  /** The user's own address; null when it couldn't be found out. */
  readonly real: IpGeo | null;
}

export function classify(geo: IpGeo, { exits, countries, real }: Surroundings): AddressKind {
  if (real && IpGeo.sameNetwork(real, geo)) return "yours";
  if (exits.some((exit) => IpGeo.sameNetwork(exit, geo))) return "proxy";
  return countries.has(geo.country) && !exitCountries(exits).has(geo.country) ? "yourCountry" : "other";
}

/** DNS servers stand in other networks than the exit, often only in the same country. */
export function classifyResolver(geo: IpGeo, around: Surroundings, configuredDns: IpGeo | null): AddressKind {
  const { exits, countries, real } = around;
  const kind = classify(geo, around);
  if (kind === "yours") return kind;
  if (configuredDns && IpGeo.sameNetwork(configuredDns, geo)) return "configuredDns";
  if (kind === "proxy") return kind;
  if (publicDnsNetworks.includes(geo.asn)) return "publicDns";
  // With a proxy at home, the server may as well be the provider's, and only the own address could tell.
  const couldBeOwn = !real && countries.has(geo.country);
  return exitCountries(exits).has(geo.country) && !couldBeOwn ? "proxy" : kind;
}

const exitCountries = (exits: readonly IpGeo[]) => new Set(exits.map(({ country }) => country).filter(Boolean));
