import type { Entry } from "./configuration.ts";
import { parseObject } from "./configuration.ts";
import { decodeBase64, decodePercent } from "./decode.ts";

interface Scheme {
  readonly type: string;
  /** The keys of the parts of the user information; a single key takes it whole. */
  readonly login: readonly string[];
  readonly tls?: boolean;
}

const schemes: Record<string, Scheme> = {
  ss: { type: "shadowsocks", login: ["method", "password"] },
  ssconf: { type: "shadowsocks", login: ["method", "password"] },
  vmess: { type: "vmess", login: ["uuid"] },
  vless: { type: "vless", login: ["uuid"] },
  trojan: { type: "trojan", login: ["password"], tls: true },
  tuic: { type: "tuic", login: ["uuid", "password"], tls: true },
  juicity: { type: "juicity", login: ["uuid", "password"], tls: true },
  shadowquic: { type: "shadowquic", login: ["username", "password"] },
  hysteria: { type: "hysteria", login: ["auth_str"], tls: true },
  hysteria2: { type: "hysteria2", login: ["password"], tls: true },
  ssh: { type: "ssh", login: ["user", "password"] },
  wg: { type: "wireguard", login: ["private_key"] },
  awg: { type: "awg", login: ["private_key"] },
  shadowtls: { type: "shadowtls", login: ["password"], tls: true },
  mieru: { type: "mieru", login: ["username", "password"] },
  warp: { type: "warp", login: ["key"] },
  ovpn: { type: "openvpn-client", login: ["username", "password"] },
  anytls: { type: "anytls", login: ["password"], tls: true },
  naive: { type: "naive", login: ["username", "password"], tls: true },
  socks: { type: "socks", login: ["username", "password"] },
  http: { type: "http", login: ["username", "password"] },
  https: { type: "http", login: ["username", "password"], tls: true },
};

const aliases: Record<string, string> = { sq: "shadowquic", hy: "hysteria", hy2: "hysteria2", socks5: "socks" };

/** Query parameters that are plain members of the outbound. */
const members: Record<string, string> = {
  flow: "flow",
  plugin: "plugin",
  congestion_control: "congestion_control",
  publickey: "peer_public_key",
  presharedkey: "pre_shared_key",
};

/** The outbound that a link stands for, with the link's name as its tag; none when it is no proxy's link. */
export function parseProxyLink(link: string): Entry | undefined {
  const parts = /^([a-z][a-z\d.-]*)(?:\+[a-z\d]+)?:\/\/([^?#]*)(?:\?([^#]*))?(?:#(.*))?$/i.exec(link);
  const name = parts?.[1]?.toLowerCase() ?? "";
  const scheme = schemes[aliases[name] ?? name];
  if (!parts || !scheme) return undefined;
  const query = parseQuery(parts[3]);
  const tag = decodePercent(parts[4] ?? "").trim();
  const packed = unpack(name, parts[2] ?? "");
  if (packed === undefined) return undefined;
  if (typeof packed === "object") return vmessOutbound(packed, tag);

  const at = packed.lastIndexOf("@");
  const [, host, port, path] = /^(\[[^\]]+\]|[^:/]+)(?::(\d+))?[^/]*(.*)$/.exec(packed.slice(at + 1)) ?? [];
  if (!host) return undefined;
  // An address with a path is a subscription's, one without a port a web site's.
  if (scheme.type === "http" && (!port || (path && path !== "/"))) return undefined;
  const server = host.replace(/^\[|\]$/g, "");
  const entry: Entry = {
    type: scheme.type,
    tag: tag || server,
    server,
    server_port: Number(port ?? query.port ?? (name === "ssh" ? 22 : 443)),
    ...login(scheme, packed.slice(0, Math.max(at, 0))),
  };
  for (const [parameter, member] of Object.entries(members)) if (query[parameter]) entry[member] = query[parameter];
  if (query.address) entry.local_address = query.address.split(",");
  if (query.obfs) entry.obfs = { type: query.obfs, password: query["obfs-password"] };
  return { ...entry, ...tlsOf(query, scheme.tls), ...transportOf(query.type, query) };
}

/** Some links hide all but their name in Base64: an address, or the members of a VMess link as JSON. */
function unpack(scheme: string, text: string) {
  if (text.includes("@") || (scheme !== "ss" && scheme !== "vmess")) return text;
  const plain = decodeBase64(text) ?? "";
  return parseObject(plain) ?? (plain.includes("@") ? plain : undefined);
}

function vmessOutbound(link: Record<string, unknown>, tag: string): Entry | undefined {
  if (!link.add) return undefined;
  const query = Object.fromEntries(Object.entries(link).map(([key, value]) => [key, String(value)]));
  return {
    type: "vmess",
    tag: query.ps || tag || query.add,
    server: query.add,
    server_port: Number(link.port) || 443,
    uuid: query.id,
    security: query.scy || "auto",
    ...tlsOf({ ...query, security: query.tls ?? "" }),
    ...transportOf(query.net, query),
  };
}

function login({ type, login: [first = "", second] }: Scheme, userInfo: string): Entry {
  if (!userInfo) return {};
  const hidden = type === "shadowsocks" && !userInfo.includes(":");
  const plain = hidden ? decodeBase64(decodePercent(userInfo)) : undefined;
  const text = plain ?? userInfo;
  const decode = plain === undefined ? decodePercent : String;
  const colon = second ? text.indexOf(":") : -1;
  if (!second || colon < 0) return { [first]: decode(text) };
  return { [first]: decode(text.slice(0, colon)), [second]: decode(text.slice(colon + 1)) };
}

function tlsOf(query: Record<string, string>, always = false) {
  const { security = always ? "tls" : "" } = query;
  if (security !== "tls" && security !== "reality") return {};
  return {
    tls: {
      enabled: true,
      server_name: query.sni || query.peer,
      insecure: query.insecure === "1" || query.allowInsecure === "1" || undefined,
      alpn: query.alpn?.split(","),
      utls: query.fp ? { enabled: true, fingerprint: query.fp } : undefined,
      reality: security === "reality" ? { enabled: true, public_key: query.pbk, short_id: query.sid } : undefined,
    },
  };
}

function transportOf(type: string | undefined, query: Record<string, string>) {
  if (!type || type === "tcp" || type === "raw") return {};
  if (type === "grpc") return { transport: { type, service_name: query.serviceName ?? query.path } };
  if (type === "ws") return { transport: { type, path: query.path, headers: query.host ? { Host: query.host } : {} } };
  return { transport: { type, host: query.host, path: query.path } };
}

/** Keys in links hold "+", which is no blank here. */
function parseQuery(text = ""): Record<string, string> {
  const query: Record<string, string> = {};
  for (const pair of text.split("&")) {
    const equals = pair.indexOf("=");
    if (equals > 0) query[pair.slice(0, equals)] = decodePercent(pair.slice(equals + 1));
  }
  return query;
}
