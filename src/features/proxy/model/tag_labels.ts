import type { OutboundInfo } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { ProxyType } from "../../../singbox/model/proxy_type.ts";

/** From a letter to its regional indicator; two of these are a flag. */
const toIndicator = 0x1f1e6 - "A".charCodeAt(0);

/** The country whose flag comes first in a proxy's tag. */
export function countryOf(tag: string): string | undefined {
  const [flag] = /[\u{1f1e6}-\u{1f1ff}]{2}/u.exec(tag) ?? [];
  return flag && String.fromCodePoint(...Array.from(flag, (sign) => (sign.codePointAt(0) as number) - toIndicator));
}

/** The flag of a country's code; none for what is no code. */
export function flagOf(code: string): string | undefined {
  if (!/^[a-z]{2}$/i.test(code)) return undefined;
  return String.fromCodePoint(...Array.from(code.toUpperCase(), (letter) => letter.charCodeAt(0) + toIndicator));
}

/** Where a proxy's traffic comes out: as the running core measured it, or else as its tag says. */
export function regionOf(tag: string, running?: Pick<OutboundInfo, "ipinfo">): string | undefined {
  const measured = running?.ipinfo?.countryCode.toUpperCase() ?? "";
  return /^[A-Z]{2}$/.test(measured) ? measured : countryOf(tag);
}

/** The name of a type of proxy, written as a configuration has it. */
export function protocolName(type: string): string {
  if (type === "") return "?";
  const known = ProxyType.fromJson(type);
  const label = known === type ? ProxyType.label(known) : undefined;
  return label ?? type.charAt(0).toUpperCase() + type.slice(1);
}
