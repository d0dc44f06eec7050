import { randomBytes } from "node:crypto";
import type { RequestListener } from "node:http";

/** What the stand-ins of the leak test's services can find, or keep to themselves. */
export const leakScenarioNames = [
  "address-leak",
  "dns-leak",
  "webrtc-leak",
  "ipv6-leak",
  "no-ipv6",
  "own-address-unknown",
  "dns-service-direct",
  "address-services-fail",
  "dns-services-fail",
  "stun-silent",
  "torrent-client",
  "torrent-leak",
] as const;

export type LeakScenarioName = (typeof leakScenarioNames)[number];

/** The internet is one for all devices. */
export const leakScenarios = new Set<string>();

const has = (name: LeakScenarioName) => leakScenarios.has(name);

/** How a question got out: through the core's local proxy, or past it. */
export type Way = "proxy" | "device";

interface Place {
  readonly ip: string;
  readonly country: string;
  readonly asn: number;
  readonly org: string;
  readonly city?: string;
}

const home = { country: "IR", asn: 64496, org: "Home Telecom", city: "Tehran" };
const abroad = { country: "DE", asn: 64500, org: "Larkfell Hosting", city: "Frankfurt" };

const places = {
  home4: { ip: "198.51.100.23", ...home },
  home6: { ip: "2001:db8:23::17", ...home },
  exit4: { ip: "203.0.113.80", ...abroad },
  exit6: { ip: "2001:db8:80::1", ...abroad },
  exitDns: { ip: "203.0.113.53", ...abroad },
  homeDns: { ip: "198.51.100.2", ...home },
  publicDns: { ip: "1.1.1.1", country: "US", asn: 13335, org: "Cloudflare" },
  publicDnsNear: { ip: "172.68.50.12", country: "DE", asn: 13335, org: "Cloudflare" },
} satisfies Record<string, Place>;

/** The public address of a question; none where it doesn't get out. */
export function seenAddress(way: Way, family: 4 | 6): Place | null {
  if (family === 6) {
    if (has("ipv6-leak") || has("address-leak")) return places.home6;
    return has("no-ipv6") ? null : way === "proxy" ? places.exit6 : places.home6;
  }
  return way === "proxy" && !has("address-leak") ? places.exit4 : places.home4;
}

/** The DNS servers that asked for each name, until a service has told of them. */
const lookups = new Map<string, readonly Place[]>();

/** A DNS query through the core goes to the server of its options; the names of requests are looked up at the exit. */
export function noteLookup(name: string, way: Way, cause: "query" | "request"): void {
  const atExit = has("address-leak") ? places.homeDns : places.exitDns;
  const throughProxy = cause === "query" ? places.publicDnsNear : atExit;
  const resolver = way === "proxy" && !has("dns-leak") ? throughProxy : places.homeDns;
  lookups.set(name, [...(lookups.get(name) ?? []), resolver]);
}

/** The DNS servers that asked for this name or for one below it. */
function takeResolvers(domain: string): readonly Place[] {
  const asked = [...lookups].filter(([name]) => `.${name}`.endsWith(`.${domain}`));
  for (const [name] of asked) lookups.delete(name);
  return [...new Set(asked.flatMap(([, resolvers]) => resolvers))];
}

/** By the ends of their hosts' names. */
export const leakTestServices: Readonly<Record<string, (way: Way) => RequestListener>> = {
  "address-info.example": (way) =>
    answerWith(({ pathname }) => {
      if (has("address-services-fail") || (way === "device" && has("own-address-unknown"))) return null;
      const asked = decodeURIComponent(pathname.split("/")[2] ?? "");
      const place = asked ? Object.values<Place>(places).find(({ ip }) => ip === asked) : seenAddress(way, 4);
      return place ? { ip: place.ip, country_code: place.country, asn: place.asn, asn_organization: place.org } : {};
    }),

  "address-leak.example": (way) =>
    answerWith(({ hostname, pathname, searchParams }) => {
      if (pathname === "/dnsdetection/") {
        noteLookup(hostname, way, "request");
        const resolvers = takeResolvers(hostname);
        return has("dns-services-fail") ? null : { ip: Object.fromEntries(resolvers.map(({ ip }) => [ip, 1])) };
      }
      if (has("address-services-fail")) return null;
      if (searchParams.has("thash")) {
        const peer = has("torrent-leak") ? places.home4 : has("torrent-client") ? places.exit4 : undefined;
        return peer ? `<a href="/${peer.ip}">${peer.ip}</a>, Port: <b>51413</b>` : "<p>Nobody yet</p>";
      }
      const hasIpv6 = seenAddress(way, 6) !== null;
      if (pathname === "/iplayer/") {
        if (hostname === "fallback-ipv4.address-leak.example") return hasIpv6 ? { iplayer: "IPv6" } : null;
        return { iplayer: hasIpv6 && !hostname.startsWith("fallback") ? "IPv6" : "IPv4" };
      }
      const place = seenAddress(way, hostname.startsWith("ipv6.") ? 6 : 4);
      return place && describe(place);
    }),

  "dns-leak.example": (way) =>
    answerWith(({ hostname, pathname }) => {
      if (has("dns-services-fail")) return null;
      if (hostname !== "dns-leak.example") {
        noteLookup(hostname, way, "request");
        return "";
      }
      if (pathname === "/id") return randomBytes(4).toString("hex");
      const resolvers = takeResolvers(`${pathname.split("/").at(-1)}.${hostname}`);
      const seen = seenAddress(has("dns-service-direct") ? "device" : way, 4);
      return [...resolvers.map((place) => ({ type: "dns", place })), { type: "ip", place: seen }].map(
        ({ type, place }) => ({
          type,
          ip: place?.ip,
          country: place?.country,
          asn: `AS${place?.asn} ${place?.org}`,
          org: place?.org,
        }),
      );
    }),

  "dns.google": () => answerWith(() => ({ Answer: [{ type: 1, data: places.publicDns.ip }] })),
};

const describe = ({ ip, country, asn, org, city }: Place) => ({
  ip,
  country_code: country,
  as_number: asn,
  isp_name: org,
  city_name: city,
  region_name: city,
  as_network: ip.includes(":") ? "2001:db8::/32" : `${ip.slice(0, ip.lastIndexOf("."))}.0/24`,
  time_zone: country === "IR" ? "Asia/Tehran" : "Europe/Berlin",
  registered_country_code: country,
});

/** Answers with a text or JSON; null is a service out of order. */
const answerWith =
  (find: (url: URL) => unknown): RequestListener =>
  (request, response) => {
    const answer = find(new URL(request.url ?? "", `http://${request.headers.host}`));
    if (answer === null) response.writeHead(503).end();
    else response.end(typeof answer === "string" ? answer : JSON.stringify(answer));
  };
