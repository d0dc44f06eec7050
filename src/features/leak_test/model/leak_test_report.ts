import { type ClassifiedAddress, type Surroundings, verdictOfKind } from "./address_kind.ts";
import { IpGeo } from "./ip_geo.ts";
import { LeakVerdict } from "./leak_verdict.ts";
import { RegionHints } from "./region_hints.ts";
import { RoutingRisk } from "./routing_risk.ts";

export interface DnsLeakResult {
  /** Who looked up the test's names. */
  readonly resolvers: readonly ClassifiedAddress[];
  /** The DNS server of the options as the user wrote it; null when it names none, and in the proxy modes. */
  readonly configuredAddress: string | null;
  readonly configured: IpGeo | null;
}

/** The public addresses that STUN servers saw. */
interface WebRtcLeakResult {
  readonly ipv4: ClassifiedAddress | null;
  readonly ipv6: ClassifiedAddress | null;
  /** Whether the question over IPv4 went out: on a censored network the servers' names may not resolve. */
  readonly asked: boolean;
}

export type IpFamily = "IPv4" | "IPv6";

interface IpFamilyResult {
  readonly ipv4: IpGeo | null;
  readonly ipv6: ClassifiedAddress | null;
  /** Over which one a site that has both was reached, and over which one when that failed. */
  readonly preferred: IpFamily | null;
  readonly fallback: IpFamily | null;
}

/** What one run has found so far; null is still to come. */
export interface LeakTestReport {
  /** The addresses that sites see. */
  readonly exit: readonly IpGeo[];
  /** The user's own address, which is known together with `families`, or couldn't be found out. */
  readonly real: IpGeo | null;
  readonly dns: DnsLeakResult | null;
  /** Neither DNS test gave an answer. */
  readonly dnsError: boolean;
  readonly webRtc: WebRtcLeakResult | null;
  readonly families: IpFamilyResult | null;
  readonly hints: RegionHints;
  readonly proxyMode: boolean;
  /** Null when the options couldn't be read. */
  readonly routing: RoutingRisk | null;
}

export const DnsLeakResult = {
  /** Whether the user's own DNS server was among those that answered; null when that can't be told. */
  configuredAnswered({ configured, resolvers }: DnsLeakResult): boolean | null {
    if (!configured || resolvers.length === 0) return null;
    if (resolvers.some(({ kind }) => kind === "configuredDns")) return true;
    // It answers from other addresses than it is asked at, so only its network can tell.
    return configured.asn === 0 ? null : false;
  },
};

export const LeakTestReport = {
  /** What further addresses are judged by. An IPv6 exit that is a leak doesn't make its network the proxy's. */
  surroundings({ exit, real, families, hints }: LeakTestReport): Surroundings {
    const leak = families?.ipv6 && verdictOfKind[families.ipv6.kind] === "leak" ? families.ipv6.geo : null;
    const exits = exit.filter((address) => !leak || !IpGeo.sameNetwork(leak, address));
    return { exits, countries: RegionHints.countries(hints), real };
  },

  /** Whether sites see another address than the user's own. */
  addressVerdict({ exit, real, families, hints }: LeakTestReport): LeakVerdict {
    if (!families) return "pending";
    if (exit.length === 0) return "unknown";
    if (real) return exit.some((seen) => IpGeo.sameNetwork(seen, real)) ? "leak" : "safe";
    // Then only an exit abroad is surely not the user's own address.
    const countries = RegionHints.countries(hints);
    return exit.every(({ country }) => country !== "" && !countries.has(country)) ? "safe" : "unknown";
  },

  dnsVerdict({ dns, dnsError }: LeakTestReport): LeakVerdict {
    if (dnsError) return "unknown";
    if (!dns) return "pending";
    if (dns.resolvers.length === 0) return "unknown";
    const verdicts = dns.resolvers.map(({ kind }) => verdictOfKind[kind]);
    return LeakVerdict.worst(DnsLeakResult.configuredAnswered(dns) === false ? [...verdicts, "unsure"] : verdicts);
  },

  /** Silence is safe only where calls take the way that was tried: in the proxy modes they go around the proxy. */
  webRtcVerdict({ webRtc, proxyMode }: LeakTestReport): LeakVerdict {
    if (!webRtc) return "pending";
    const { ipv4, ipv6, asked } = webRtc;
    const silence = asked && !proxyMode ? "safe" : "unknown";
    return LeakVerdict.worst([ipv4 ? verdictOfKind[ipv4.kind] : silence, ipv6 ? verdictOfKind[ipv6.kind] : "safe"]);
  },

  ipv6Verdict({ families }: LeakTestReport): LeakVerdict {
    if (!families) return "pending";
    const { ipv4, ipv6, preferred, fallback } = families;
    if (ipv6) return verdictOfKind[ipv6.kind];
    // No address can also mean that the server is down. That no IPv6 gets out shows where there was a choice.
    return ipv4 && preferred === "IPv4" && fallback !== "IPv6" ? "safe" : "unknown";
  },

  routingVerdict({ routing }: LeakTestReport): LeakVerdict {
    if (!routing) return "unknown";
    return RoutingRisk.any(routing) ? "unsure" : "safe";
  },
};
