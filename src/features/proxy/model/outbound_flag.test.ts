/*
 * Checks which countries the flag of a proxy shows for each `ProxyFlag`, given where it exits and
 * where its server stands.
 */
import { create } from "@bufbuild/protobuf";
import { expect, it } from "vitest";
import { OutboundInfoSchema } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { OutboundInfoFlag, type ProxyFlag } from "./outbound_flag.ts";

// "de" and "DE" are one country, so a single flag is shown. Without a known exit the server stands
// in, except for the flag `exit`, which stays empty.
it.for<[exit: string, server: string, shown: Record<ProxyFlag, string>]>([
  ["DE", "NL", { bubble: "DE bubble NL", both: "DE split NL", server: "NL", exit: "DE" }],
  ["de", "DE", { bubble: "de", both: "de", server: "DE", exit: "de" }],
  ["", "NL", { bubble: "NL", both: "NL", server: "NL", exit: "" }],
  ["DE", "", { bubble: "DE", both: "DE", server: "DE", exit: "DE" }],
])("a proxy that exits in %j from a server in %j shows %o", ([exit, server, shown]) => {
  const outbound = create(OutboundInfoSchema, {
    ipinfo: { countryCode: exit },
    serverIpinfo: { countryCode: server },
  });
  for (const [flag, expected] of Object.entries(shown)) {
    const { look, primary, secondary } = OutboundInfoFlag.flagCountries(outbound, flag as ProxyFlag);
    // The look is named only beside a second country, so rows with one flag don't check it.
    const other = secondary ? ` ${look} ${secondary.countryCode}` : "";
    expect(`${primary?.countryCode}${other}`).toBe(expected);
  }
});
