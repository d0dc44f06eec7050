import { type Entry, entriesOf, isObject, parseObject, protects } from "../content/configuration.ts";

/** One proxy as the profile's configuration has it. */
export interface ProfileProxy {
  readonly tag: string;
  /** The type of the outbound or endpoint, such as "vless". */
  readonly protocol: string;
  /** How the protocol travels, such as "ws"; empty for protocols without a choice. */
  readonly transport: string;
  readonly host: string;
  readonly port: number;
}

const groupTypes: readonly unknown[] = ["block", "selector", "urltest", "custom", "dns"];
const ownTags: readonly string[] = ["direct", "bypass", "direct-fragment", "block", "select", "lowest", "balance"];

/** The proxies that a user would count; none for a text without outbounds and endpoints. */
export function profileProxies(text: string): ProfileProxy[] | undefined {
  const configuration = parseObject(text) ?? {};
  const entries = [...entriesOf(configuration, "outbounds"), ...entriesOf(configuration, "endpoints")];
  if (entries.length === 0) return undefined;
  return entries
    .filter((entry) => protects(entry) && !groupTypes.includes(entry.type))
    .map((entry) => ({
      tag: String(entry.tag || entry.type),
      protocol: String(entry.type),
      transport: transportOf(entry),
      host: typeof entry.server === "string" ? entry.server : "",
      port: typeof entry.server_port === "number" ? entry.server_port : 0,
    }))
    .filter(({ tag }) => !ownTags.includes(tag) && !tag.includes("§hide§"));
}

function transportOf({ type, transport }: Entry) {
  if (type !== "vless" && type !== "vmess" && type !== "trojan") return "";
  const name = isObject(transport) ? String(transport.type ?? "").toLowerCase() : "";
  if (name === "" || name === "raw") return "tcp";
  return name === "kcp" ? "mkcp" : name;
}
