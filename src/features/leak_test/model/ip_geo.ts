/** An address and what a service says about it; what it doesn't say is empty. */
export interface IpGeo {
  readonly ip: string;
  /** Two small letters. */
  readonly country: string;
  /** The number of the network that it belongs to; 0 when unknown. */
  readonly asn: number;
  readonly org: string;
  readonly city: string;
  readonly regionName: string;
  readonly asNetwork: string;
  readonly timeZone: string;
  readonly registeredCountry: string;
}

const nothingKnown = {
  country: "",
  asn: 0,
  org: "",
  city: "",
  regionName: "",
  asNetwork: "",
  timeZone: "",
  registeredCountry: "",
};

type Answer = Readonly<Record<string, unknown>>;

const text = (value: unknown) => (typeof value === "string" ? value : "");
const code = (value: unknown) => text(value).toLowerCase();
const number = (value: unknown) => (typeof value === "number" ? Math.trunc(value) : 0);

export const IpGeo = {
  bare: (ip: string): IpGeo => ({ ip, ...nothingKnown }),

  /** From the address-leak service, which knows the most. */
  fromIpLeak(answer: Answer): IpGeo | null {
    if (!text(answer.ip)) return null;
    return {
      ip: text(answer.ip),
      country: code(answer.country_code),
      asn: number(answer.as_number),
      org: text(answer.isp_name),
      city: text(answer.city_name),
      regionName: text(answer.region_name),
      asNetwork: text(answer.as_network),
      timeZone: text(answer.time_zone),
      registeredCountry: code(answer.registered_country_code),
    };
  },

  /** From the address-information service. */
  fromGeoService(answer: Answer): IpGeo | null {
    if (!text(answer.ip)) return null;
    return {
      ...IpGeo.bare(text(answer.ip)),
      country: code(answer.country_code),
      asn: number(answer.asn),
      org: text(answer.asn_organization) || text(answer.organization),
    };
  },

  /** From the DNS-leak service, which writes "AS3320 Example Telecom". */
  fromDnsLeak(answer: Answer): IpGeo {
    if (!text(answer.ip)) throw new Error("the DNS test's answer has an entry without an address");
    return {
      ...IpGeo.bare(text(answer.ip)),
      country: code(answer.country),
      asn: Number(/^AS(\d+)/.exec(text(answer.asn))?.[1] ?? 0),
      org: text(answer.org),
    };
  },

  sameNetwork: (a: IpGeo, b: IpGeo): boolean => a.ip === b.ip || (a.asn !== 0 && a.asn === b.asn),
  isV6: ({ ip }: IpGeo): boolean => ip.includes(":"),
  /** For texts that name who an address belongs to. */
  owner: ({ org, ip }: IpGeo): string => org || ip,
};
