import { decodePercent } from "../../../core/utils/text/decode_text.ts";
import { ProxyType } from "../../../singbox/model/proxy_type.ts";

/** The schemes of links that aren't named like the type of their proxy. */
const labels = new Map([
  ["ss", "Shadowsocks"],
  ["ssconf", "Shadowsocks"],
  ["sq", "ShadowQUIC"],
  ["hy2", "Hysteria2"],
  ["hy", "Hysteria"],
  ["wg", "WireGuard"],
  ["awg", "AWG"],
  ["warp", "Warp"],
  ["ovpn", "OpenVPN"],
]);

/** A name for a content without one: that of its first proxy, or the protocol that it speaks. */
export function protocol(content: string): string {
  if (content.includes("[Interface]")) return "WireGuard";
  if (/<ca>|peer-fingerprint/.test(content) && /^[^\S\n]*remote\s/m.test(content)) return "OpenVPN";
  const [, scheme = "", fragment = ""] = /^[^\S\n]*([a-z][a-z\d+.-]*):\/\/[^#\n]*#?(.*)/im.exec(content) ?? [];
  if (scheme === "") return "Unknown";
  const type = scheme.toLowerCase();
  if (type === "vmess") return "VMess";
  const [name = ""] = (decodePercent(fragment) ?? fragment).split(" -> ");
  return name.trim() || labelOf(type.replace(/\+.*/, ""));
}

const labelOf = (type: string) =>
  labels.get(type) ?? ProxyType.label(ProxyType.fromJson(type)) ?? type.charAt(0).toUpperCase() + type.slice(1);
