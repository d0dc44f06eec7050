import type { ServiceCheckAddress } from "../../../korvanecore/generated/kcore/service_check_pb.ts";

/** What an address may be, by what sites hold against it most. */
export const addressKinds = ["datacenter", "vpn", "proxy", "tor", "mobile"] as const;

/** To which the engine falls back; it tells the country and nothing else. */
const basicSource = "cloudflare.com";

const join = (separator: string, ...parts: string[]) => [...new Set(parts.filter(Boolean))].join(separator);

/** What is to be read from the address that the services see. */
export const ServiceCheckAddressKinds = {
  /** Whether sites may turn it away for what it is. */
  flagged: ({ datacenter, vpn, proxy, tor }: ServiceCheckAddress) => datacenter || vpn || proxy || tor,

  /** Whether enough is known to judge it. */
  detailed: ({ source }: ServiceCheckAddress) => source !== basicSource,

  /** An address that can't be judged has no colour that judges. */
  tone(address: ServiceCheckAddress): "primary" | "success" | "warning" {
    if (!ServiceCheckAddressKinds.detailed(address)) return "primary";
    return ServiceCheckAddressKinds.flagged(address) ? "warning" : "success";
  },

  network: ({ asn, org }: ServiceCheckAddress) => join(" · ", asn, org),

  place: ({ city, region, country, countryCode }: ServiceCheckAddress) =>
    join(", ", city, region, country || countryCode),
};
