import type { JsonValue } from "@bufbuild/protobuf";
import { isJsonObject } from "../../../core/utils/plain_json.ts";

/** A direct outbound protects nothing, so it is no proxy, unless it has a trick that hides its connections. */
export function isPlainDirect(outbound: JsonValue): boolean {
  if (!isJsonObject(outbound)) return false;
  const { type, finalmask, tls_fragment: fragment } = outbound;
  const isMasked = isJsonObject(finalmask) && Object.keys(finalmask).length > 0;
  return type === "direct" && !isMasked && !(isJsonObject(fragment) && fragment.enabled === true);
}
