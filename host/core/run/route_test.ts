/*
 * Tells where a connection would go without opening one. The target is read as a URL, and the
 * first label of its host picks a fixed answer or else the given chain. Host names also get an
 * invented lookup, which addresses go without.
 */
import { isIP, isIPv6 } from "node:net";
import type { MessageInitShape } from "@bufbuild/protobuf";
import type {
  RouteTestRequest,
  RouteTestResponseSchema,
} from "../../../src/korvanecore/generated/kcore/connections_pb.ts";
import { inventedFacts } from "./invented_facts.ts";

/** Names that begin with one of these words ask for a special answer. */
const specialRoutes: Record<string, { ruleIndex: number; rule: string; action: string; error?: string }> = {
  blocked: { ruleIndex: 2, rule: "domain_suffix=blocked.example", action: "reject", error: "rejected by a rule" },
  dns: { ruleIndex: 0, rule: "protocol=dns", action: "hijack-dns" },
};

/** Where a connection to the target would go when everything else goes along the chain. */
export function routeOf(
  { target, port }: RouteTestRequest,
  chain: readonly string[],
): MessageInitShape<typeof RouteTestResponseSchema> {
  const url = urlOf(target.trim());
  if (!url) return { ruleIndex: -1, error: "the target is no domain, address or link" };
  const { hostname } = url;
  const word = hostname.split(".", 1)[0] ?? "";
  if (word === "fail") return { ruleIndex: -1, error: "no such host" };
  return {
    destination: `${hostname}:${port || url.port || (url.protocol === "http:" ? 80 : 443)}`,
    inbound: "tun-in",
    ...(isAddress(hostname) ? {} : lookupOf(hostname)),
    ...(specialRoutes[word] ?? { ruleIndex: -1, outbound: chain[0], chain: [...chain] }),
  };
}

function urlOf(target: string) {
  const address = isIPv6(target) ? `[${target}]` : target;
  const link = address.includes("://") ? address : `https://${address}`;
  return URL.canParse(link) && new URL(link).hostname ? new URL(link) : undefined;
}

/**
 * URL keeps the brackets around an IPv6 host, and isIP knows no address with them.
 */
const isAddress = (hostname: string) => isIP(hostname.replace(/^\[|\]$/g, "")) !== 0;

const lookupOf = (domain: string) => ({
  domain,
  addresses: [inventedFacts(domain).exit.ip ?? ""],
  dnsRules: [{ index: 1, rule: `domain=${domain}`, action: "route(dns-remote)" }],
  dnsServers: [{ tag: "dns-remote", type: "https" }],
});
