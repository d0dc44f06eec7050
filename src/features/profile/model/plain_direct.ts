import type { JsonValue } from "@bufbuild/protobuf";
import { isPlainObject } from "../../../core/utils/plain_json.ts";

/** An "xray" entry wraps an outbound of any protocol, the direct one included. */
export const isDirectType = (type: unknown, wrappedProtocol: unknown): boolean =>
  type === "direct" || wrappedProtocol === "freedom";

/** A direct outbound protects nothing, so it is no proxy, unless it has a trick that hides its connections. */
export function isPlainDirect(outbound: JsonValue): boolean {
  if (!isPlainObject(outbound)) return false;
  const { type, finalmask, tls_fragment, xray_fragment, xray_outbound_raw } = outbound;
  const { protocol, settings, streamSettings } = membersOf(xray_outbound_raw);
  if (!isDirectType(type, protocol)) return false;
  const { fragment, noises } = membersOf(settings);
  const wrappedTricks = [xray_fragment, fragment, noises, membersOf(streamSettings).finalmask];
  const tricks = type === "direct" ? [finalmask] : [finalmask, ...wrappedTricks];
  return membersOf(tls_fragment).enabled !== true && tricks.every((trick) => Object.keys(trick ?? {}).length === 0);
}

const membersOf = (value: JsonValue | undefined) => (isPlainObject(value) ? value : {});
