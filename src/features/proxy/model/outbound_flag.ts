import type { IpInfo, OutboundInfo } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";

/** Whose country a proxy's flag shows: `bubble` and `both` tell the server's from the exit's where they differ. */
export const proxyFlags = ["bubble", "both", "server", "exit"] as const;
export type ProxyFlag = (typeof proxyFlags)[number];

export interface FlagCountries {
  readonly look: "bubble" | "split";
  /** The exit's, when two are shown. */
  readonly primary: IpInfo | undefined;
  readonly secondary?: IpInfo | undefined;
}

export const OutboundInfoFlag = {
  /** Where the server itself stands, if that is known. */
  serverInfo: ({ serverIpinfo }: OutboundInfo): IpInfo | undefined =>
    serverIpinfo?.countryCode ? serverIpinfo : undefined,

  flagCountries(outbound: OutboundInfo, flag: ProxyFlag): FlagCountries {
    const look = flag === "both" ? "split" : "bubble";
    const exit = outbound.ipinfo;
    const server = OutboundInfoFlag.serverInfo(outbound);
    if (flag === "exit") return { look, primary: exit };
    if (flag === "server") return { look, primary: server ?? exit };
    if (!exit?.countryCode) return { look, primary: server ?? exit };
    const isSame = server?.countryCode.toUpperCase() === exit.countryCode.toUpperCase();
    return { look, primary: exit, secondary: isSame ? undefined : server };
  },
};
