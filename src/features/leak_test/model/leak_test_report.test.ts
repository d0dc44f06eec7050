/*
 * Tests how findings are judged, with fixed values and neither network nor device. Three tables
 * cover the verdict on a whole report, the kind that an address is given, and the routing rules
 * that let traffic go directly. The first two start from the same report of a user in one country
 * with an exit in another, and their rows state only what differs.
 */
import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { expect, it } from "vitest";
import { Network, Outbound, RuleSchema } from "../../../korvanecore/generated/config/route_rule_pb.ts";
import { type AddressKind, classify, classifyResolver } from "./address_kind.ts";
import { IpGeo } from "./ip_geo.ts";
import type { LeakTestReport } from "./leak_test_report.ts";
import { LeakTestState } from "./leak_test_state.ts";
import { RoutingRisk } from "./routing_risk.ts";

const at = (ip: string, country = "", asn = 0): IpGeo => ({ ...IpGeo.bare(ip), country, asn });
/**
 * Home and exit differ in address, country and network number, so neither can be taken for the
 * other unless a row makes them alike.
 */
const home = at("198.51.100.23", "ir", 64496);
const exit = at("203.0.113.80", "de", 64500);
const seen = (geo: IpGeo, kind: AddressKind) => ({ geo, kind });

const clean: LeakTestReport = {
  exit: [exit],
  real: home,
  dns: { resolvers: [seen(at("9.9.9.9"), "publicDns")], configuredAddress: null, configured: null },
  dnsError: false,
  webRtc: { ipv4: seen(exit, "proxy"), ipv6: null, asked: true },
  families: { ipv4: exit, ipv6: null, preferred: "IPv4", fallback: null },
  hints: { hints: [{ source: "sim", code: "ir" }], timeZone: null },
  proxyMode: false,
  routing: { region: null, rules: [] },
};
const { families, dns } = clean as Required<LeakTestReport>;
/**
 * The same silence is judged in three ways below: safe with the VPN, unknown in proxy mode, and
 * unknown if nothing could be asked.
 */
const noStunAnswer = { ipv4: null, ipv6: null, asked: true };
const dnsAt = at("1.1.1.1", "us", 13335);

// A row replaces whole fields of the report, which is why some spread families or dns again. An
// exit with the number of home is a leak although the addresses differ. With the own address
// unknown, the SIM's ir decides whether the exit could be at home.
it.each<[string, Partial<LeakTestReport>, string]>([
  ["nothing gets out", {}, "safe"],
  ["a check is still to come", { webRtc: null }, "pending"],
  ["the VPN carries no UDP", { webRtc: noStunAnswer }, "safe"],
  ["no STUN server answered past the proxy", { webRtc: noStunAnswer, proxyMode: true }, "unknown"],
  ["no STUN server could be asked", { webRtc: { ...noStunAnswer, asked: false } }, "unknown"],
  ["neither DNS test answered", { dnsError: true }, "unknown"],
  ["the DNS tests saw no server", { dns: { ...dns, resolvers: [] } as typeof dns }, "unknown"],
  ["no IPv6 address, but IPv6 works", { families: { ...families, fallback: "IPv6" } as typeof families }, "unknown"],
  ["nobody told whether IPv6 works", { families: { ...families, preferred: null } as typeof families }, "unknown"],
  ["the exit is unknown", { exit: [] }, "unknown"],
  ["the exit is the user's own network", { exit: [{ ...exit, asn: home.asn }] }, "leak"],
  ["own address unknown, exit abroad", { real: null }, "safe"],
  ["own address unknown, exit at home", { real: null, exit: [{ ...exit, country: "ir" }] }, "unknown"],
  ["the options can't be read", { routing: null }, "unknown"],
  ["a rule sends something directly", { routing: { region: null, rules: ["Bank"] } }, "unsure"],
  ["another DNS server answered", { dns: { ...dns, configured: dnsAt } as typeof dns }, "unsure"],
])("%s", (_, found, verdict) => {
  // With running false, "pending" can only come from the missing check itself.
  expect(LeakTestState.verdict({ portFailed: false, running: false, report: { ...clean, ...found } })).toBe(verdict);
});

// With the exit in de, a server in de with the unrelated network 7 is "other" as an address but
// "proxy" as a DNS server, since resolvers often share only the exit's country. The last two rows
// have the exit at home: the server passes for the proxy's only while the own address is known.
it.each<[IpGeo, AddressKind, AddressKind, Partial<LeakTestReport>?]>([
  [at("198.51.100.9", "ir", 64496), "yours", "yours"],
  [at("192.0.2.1", "ir", 7), "yourCountry", "yourCountry"],
  [at("192.0.2.1", "ir", 15169), "yourCountry", "publicDns"],
  [at("192.0.2.1", "de", 7), "other", "proxy"],
  [at("192.0.2.1", "fr", 7), "other", "other"],
  [at("192.0.2.1"), "other", "other"],
  [at("192.0.2.1", "ir", 7), "other", "proxy", { exit: [at("203.0.113.1", "ir", 8)] }],
  [at("192.0.2.1", "ir", 7), "other", "other", { exit: [at("203.0.113.1", "ir", 8)], real: null }],
])("%o is %s, as a DNS server %s", (geo, kind, resolverKind, change) => {
  const around = { exits: clean.exit, real: clean.real, countries: new Set(["ir"]) };
  // Tests for the key, not its value: a row that names real gets null, and one that leaves it out
  // keeps home.
  const changed = { ...around, ...(change && { exits: change.exit ?? [], real: "real" in change ? null : home }) };
  expect([classify(geo, changed), classifyResolver(geo, changed, null)]).toEqual([kind, resolverKind]);
});

// An empty result means that the rule is not reported. A rule for all networks names no particular
// traffic, while one for UDP alone does. A {region} rule set counts only with a real region, and
// the built-in bypass is reported as that region, not by its name.
it.each<[MessageInitShape<typeof RuleSchema>, string, string]>([
  [{ domains: ["a.example"] }, "ir", "Mine"],
  [{ domains: ["a.example"], enabled: false }, "ir", ""],
  [{ domains: ["a.example"], outbound: Outbound.proxy }, "ir", ""],
  [{ network: Network.all }, "ir", ""],
  [{ network: Network.udp }, "ir", "Mine"],
  [{ ruleSets: ["https://rules.example/{region}.srs"] }, "ir", "Mine"],
  [{ ruleSets: ["https://rules.example/{region}.srs"] }, "other", ""],
  [{ ruleSets: ["{region}"], name: "builtin:bypassRegion" }, "ir", "ir"],
  [{ ipCidrs: ["10.0.0.0/8"], name: "builtin:bypassLan" }, "ir", ""],
])("%o in %s sends directly: %s", (rule, region, found) => {
  // The row comes last, so it can override the name, the outbound and whether the rule is enabled.
  const direct = create(RuleSchema, { name: "Mine", enabled: true, outbound: Outbound.direct, ...rule });
  const risk = RoutingRisk.of(region, [direct]);
  expect([risk.region, ...risk.rules].filter(Boolean).join()).toBe(found);
});
