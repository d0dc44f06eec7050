import { isIpv6 } from "../../../core/utils/ip_address.ts";

const ipv4 = /(?<![\d.])\d{1,3}(?:\.\d{1,3}){3}(?!\.?\d)/g;
const maybeIpv6 = /(?<![\w:])[\da-f]*:[\da-f:.]*[\da-f:](?![\w:])/gi;
const namedHost = /(?<=:\/\/|@|\blookup |\bhost:? ["']?)[\w-]+(?:\.[\w-]+)+/gi;
/** Such as "vpn.example:443", but not "route.go:118". */
const hostAndPort = /(?<![\w.-])(?:[a-z\d-]+\.)+(?!(?:go|java|kt|rs|c|cc|cpp|h|s|ts|js):)[a-z]{2,}(?=:\d)/g;

/** Hides where a person's servers are: a report may be public, and who blocks servers reads along. */
export function hideAddresses(text: string): string {
  return text
    .replace(ipv4, "***")
    .replace(maybeIpv6, (found) => (isIpv6(found) ? "***" : found))
    .replace(namedHost, "***")
    .replace(hostAndPort, "***");
}
