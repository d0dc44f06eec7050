import type { JsonObject } from "@bufbuild/protobuf";
import { isPlainObject, tryParsePlainJson } from "../../../core/utils/plain_json.ts";
import { isHiddenTag } from "../../../singbox/model/outbound_tags.ts";
import { isPlainDirect } from "./plain_direct.ts";

/** One proxy as its profile's configuration has it. */
export interface ProfileProxy {
  readonly tag: string;
  /** Such as "vless"; empty when the configuration doesn't say. */
  readonly type: string;
  /** What carries the protocol, such as "ws"; none for a protocol that leaves no choice. */
  readonly transport: string | undefined;
}

const specialTypes = ["block", "selector", "urltest", "custom", "dns"];
const specialTags = ["direct", "bypass", "block", "select", "lowest"];

/** The proxies of a configuration in its own order, endpoints last; throws when an entry is not as it should be. */
export function profileProxies(text: string): readonly ProfileProxy[] {
  const config = tryParsePlainJson(text);
  if (!isPlainObject(config)) return [];
  return [...entriesOf(config, "outbounds"), ...entriesOf(config, "endpoints")]
    .filter((entry) => !isPlainDirect(entry))
    .map((entry) => ({ tag: textOf(entry, "tag"), type: textOf(entry, "type"), transport: proxyTransport(entry) }))
    .filter(({ tag, type }) => !specialTypes.includes(type) && !specialTags.includes(tag) && !isHiddenTag(tag));
}

/** A proxy is picked by its tag, so one without a tag can't be, and of equal tags only the first. */
export function pickableProxies(proxies: readonly ProfileProxy[]): readonly ProfileProxy[] {
  const byTag = new Map<string, ProfileProxy>();
  for (const proxy of proxies) if (proxy.tag && !byTag.has(proxy.tag)) byTag.set(proxy.tag, proxy);
  return [...byTag.values()];
}

function proxyTransport(outbound: JsonObject): string | undefined {
  if (!["vless", "vmess", "trojan"].includes(textOf(outbound, "type"))) return undefined;
  const { transport } = outbound;
  const name = isPlainObject(transport) ? textOf(transport, "type").toLowerCase() : "";
  if (name === "" || name === "raw") return "tcp";
  return name === "kcp" ? "mkcp" : name;
}

const transportNames = new Map([
  ["grpc", "gRPC"],
  ["httpupgrade", "HTTPUpgrade"],
  ["mkcp", "mKCP"],
  ["xdrive", "XDrive"],
]);

export const transportName = (transport: string): string => transportNames.get(transport) ?? transport.toUpperCase();

function entriesOf(config: JsonObject, key: string): readonly JsonObject[] {
  const list = config[key] ?? [];
  if (!Array.isArray(list)) throw new Error(`"${key}" is not a list`);
  return list.filter(isPlainObject);
}

function textOf(entry: JsonObject, key: string): string {
  const text = entry[key] ?? "";
  if (typeof text !== "string") throw new Error(`"${key}" of a proxy is not a text`);
  return text;
}
