import type { DioHttpClient } from "../../../core/http_client/dio_http_client.ts";
import { infraLogger } from "../../../core/logger/logger.ts";
import { testServices } from "../../../core/model/leak_test_services.ts";
import { isPortOpen } from "../../../core/platform/is_port_open.ts";
import type { Network } from "../../../core/platform/network.ts";
import { dnsHost } from "../../../core/utils/addresses/dns_host.ts";
import { isIp } from "../../../core/utils/addresses/ip_address.ts";
import { isLocalNetwork } from "../../../core/utils/addresses/is_local_network.ts";
import { withTimeout } from "../../../core/utils/async/with_timeout.ts";
import { secureRandomBelow } from "../../../core/utils/secure_random.ts";
import { IpGeo } from "../model/ip_geo.ts";
import type { IpFamily } from "../model/leak_test_report.ts";
import { dnsQuery, isDnsReply } from "./dns_query.ts";
import { type LocalSocks, socksUdpExchange } from "./socks_udp.ts";
import { StunClient } from "./stun_client.ts";

type JsonObject = Readonly<Record<string, unknown>>;

interface Request {
  /** Past the proxy, as the network sees the user. */
  readonly direct?: boolean;
  readonly timeout?: number;
}

const { geoServiceBase, addressLeakDomain, dnsLeakDomain, jsonDnsBase, probeResolver } = testServices;
const logger = infraLogger("LeakTestService");
/** How many names each DNS test has looked up, so that all servers that take turns show up. */
const nameCount = 6;

/** The questions of the leak test. Those that can fail say so; all others give null for what they can't find out. */
export class LeakTestService {
  readonly stun: StunClient;
  readonly #http: DioHttpClient;
  readonly #network: Network;

  constructor(http: DioHttpClient, network: Network) {
    this.#http = http;
    this.#network = network;
    this.stun = new StunClient(network);
  }

  /** The address that sites see over one version of IP. */
  exitAddressOf(family: IpFamily, signal: AbortSignal): Promise<IpGeo | null> {
    const url = `https://${family.toLowerCase()}.${addressLeakDomain}/json/`;
    return this.#orNull(`no ${family} exit`, signal, async () => IpGeo.fromIpLeak(await this.#askJson(url, signal)));
  }

  exitAddress(signal: AbortSignal): Promise<IpGeo | null> {
    return this.#geo("/geoip", signal);
  }

  realAddress(signal: AbortSignal): Promise<IpGeo | null> {
    return this.#geo("/geoip", signal, { direct: true });
  }

  /** The address with all that is known about it. */
  async lookup(ip: string, signal: AbortSignal): Promise<IpGeo> {
    return { ...IpGeo.bare(ip), ...(await this.#geo(`/geoip/${ip}`, signal)), ip };
  }

  /** Over which version of IP a site that has both is reached, and over which when that fails. */
  async ipVersions(signal: AbortSignal): Promise<{ preferred: IpFamily | null; fallback: IpFamily | null }> {
    const preferred = await this.#ipLayer(addressLeakDomain, signal);
    const host = `fallback-${preferred?.toLowerCase()}.${addressLeakDomain}`;
    return { preferred, fallback: preferred && (await this.#ipLayer(host, signal)) };
  }

  /** The DNS servers that the DNS-leak service saw, and the addresses from which it was asked. Can fail. */
  async dnsServers(signal: AbortSignal, socks: LocalSocks | null): Promise<{ seen: IpGeo[]; servers: IpGeo[] }> {
    const id = (await this.#ask(`https://${dnsLeakDomain}/id`, signal)).trim();
    if (!/^[0-9a-f]{8,}$/.test(id)) throw new Error(`${dnsLeakDomain} id: ${id}`);
    const prefix = secureRandomBelow(2 ** 20).toString(36);
    const names = Array.from({ length: nameCount }, (_, i) => `${prefix}${i}.${id}.${dnsLeakDomain}`);
    await Promise.all([
      ...names.map((name) => socks && this.#lookupVia(socks, name)),
      // Asking for the name is all that matters, so nobody has to answer.
      ...names.map((name) => this.#ask(`http://h${name}/`, signal, { timeout: 8000 }).catch(() => {})),
    ]);
    signal.throwIfAborted();
    const answer = await this.#ask(`https://${dnsLeakDomain}/dnsleak/test/${id}?json`, signal);
    const entries = JSON.parse(answer || "[]") as readonly JsonObject[];
    const ofType = (wanted: string) => entries.filter(({ type }) => type === wanted).map(IpGeo.fromDnsLeak);
    return { seen: ofType("ip"), servers: ofType("dns") };
  }

  /** The addresses of the DNS servers that the address-leak service saw. Can fail. */
  async ipLeakDnsServers(signal: AbortSignal, socks: LocalSocks | null): Promise<readonly string[]> {
    const hash = randomHex();
    const names = Array.from({ length: nameCount }, (_, i) => `${hash}-${i + 1}.${addressLeakDomain}`);
    if (socks) await Promise.all(names.map((name) => this.#lookupVia(socks, name)));
    signal.throwIfAborted();
    const answers = await Promise.all(
      names.map((name) =>
        this.#askJson(`https://${name}/dnsdetection/`, signal)
          .then(parseIpLeakDns)
          .catch(() => null),
      ),
    );
    const known = answers.filter((answer) => answer !== null);
    if (known.length === 0) throw new Error(`${addressLeakDomain} DNS test: no answer`);
    return [...new Set(known.flat())];
  }

  /** The DNS server of a setting; null for one that names none, or one on this device or the local network. */
  async dnsServer(setting: string, signal: AbortSignal): Promise<IpGeo | null> {
    const host = dnsHost(setting);
    if (!host) return null;
    const ip = isIp(host) ? host : await this.#addressOf(host, signal);
    return ip && !isLocalNetwork(ip) ? this.lookup(ip, signal) : null;
  }

  /** The addresses and ports that torrent clients announced for the hash. Can fail. */
  async torrentPeers(hash: string, signal: AbortSignal): Promise<readonly TorrentAnnouncement[]> {
    return parseTorrentPeers(await this.#ask(`https://${addressLeakDomain}/?thash=${hash}&details=0`, signal));
  }

  /** The core's port for these requests; null while it is closed. */
  async localProxy(): Promise<LocalSocks | null> {
    const { proxyPort: port, proxySecret: secret } = this.#http;
    return (await isPortOpen(this.#network, port, 1000)) ? { port, secret } : null;
  }

  #addressOf(host: string, signal: AbortSignal): Promise<string | null> {
    return this.#orNull("could not look up the DNS server", signal, async () => {
      const url = `${jsonDnsBase}/resolve?name=${encodeURIComponent(host)}&type=A`;
      const { Answer: records = [] } = await this.#askJson(url, signal);
      const found = (records as readonly JsonObject[]).find(({ type, data }) => type === 1 && isIp(String(data)));
      return found ? String(found.data) : null;
    });
  }

  #geo(path: string, signal: AbortSignal, request?: Request): Promise<IpGeo | null> {
    return this.#orNull("lookup failed", signal, async () =>
      IpGeo.fromGeoService(await this.#askJson(geoServiceBase + path, signal, request)),
    );
  }

  #ipLayer(host: string, signal: AbortSignal): Promise<IpFamily | null> {
    const url = `https://${host}/iplayer/`;
    return this.#orNull(`no answer from ${url}`, signal, async () => {
      const { iplayer } = await this.#askJson(url, signal);
      return iplayer === "IPv4" || iplayer === "IPv6" ? iplayer : null;
    });
  }

  /** Has the core look a name up; by whom it is asked for is what the test wants to know. */
  async #lookupVia(socks: LocalSocks, name: string): Promise<void> {
    const id = secureRandomBelow(2 ** 16);
    await socksUdpExchange(this.#network, socks, {
      target: probeResolver,
      port: 53,
      payload: dnsQuery(name, id),
      accept: (reply) => isDnsReply(reply, id) || null,
    });
  }

  async #askJson(url: string, signal: AbortSignal, request?: Request): Promise<JsonObject> {
    const answer: unknown = JSON.parse((await this.#ask(url, signal, request)) || "{}");
    if (typeof answer !== "object" || answer === null) throw new Error(`${url} did not answer with an object`);
    return answer as JsonObject;
  }

  /** Never past a closed proxy: the user's own address would pass for the proxy's. */
  #ask(url: string, signal: AbortSignal, { direct = false, timeout = 12_000 }: Request = {}): Promise<string> {
    const route = direct ? { directOnly: true } : ({ proxyOnly: "evenClosed" } as const);
    return withTimeout(this.#http.get(url, { ...route, signal }), timeout, `no answer from ${url} in time`);
  }

  async #orNull<T>(problem: string, signal: AbortSignal, find: () => Promise<T | null>): Promise<T | null> {
    try {
      return await find();
    } catch (error) {
      if (!signal.aborted) logger.debug(`leak test: ${problem}`, error);
      return null;
    }
  }
}

interface TorrentAnnouncement {
  readonly ip: string;
  readonly port: number;
}

/** From the tracker's page, which may name a client several times. */
function parseTorrentPeers(html: string): readonly TorrentAnnouncement[] {
  const entries = html.matchAll(/href=["']\/([\da-f:.]+)["']>[^<]*<\/a>\s*,\s*Port:\s*<b>(\d+)<\/b>/gi);
  const peers = Array.from(entries, ([, ip = "", port]) => ({ ip, port: Number(port) })).filter(({ ip }) => isIp(ip));
  return [...new Map(peers.map((peer) => [`${peer.ip} ${peer.port}`, peer])).values()];
}

export const randomHex = () => Array.from({ length: 40 }, () => secureRandomBelow(16).toString(16)).join("");

/** The addresses are the keys of an object. */
function parseIpLeakDns({ ip }: JsonObject): readonly string[] | null {
  return typeof ip === "object" && ip !== null ? Object.keys(ip).filter(isIp) : null;
}
