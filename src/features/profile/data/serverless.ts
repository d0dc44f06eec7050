import type { JsonValue } from "@bufbuild/protobuf";
import { isPlainObject, tryParsePlainJson } from "../../../core/utils/plain_json.ts";
import { isPlainDirect } from "../model/plain_direct.ts";
import type { ProfileEntity } from "../model/profile_entity.ts";

/** Whether the profile works without any proxy server: by tricks that hide direct connections. */
export function isServerless({ populatedHeaders }: Pick<ProfileEntity, "populatedHeaders">): boolean {
  return /^\s*(?:true|1)\s*$/i.test(String(populatedHeaders?.serverless));
}

/** Only a configuration that has one of these can do without servers. */
export const serverlessTricks = ["finalmask", "tls_fragment"];

/** The profile, marked by what its stored configuration is; where that doesn't tell, by what the subscription said. */
export function withServerless<T extends ProfileEntity>(profile: T, config: string): T {
  const { serverless, ...headers } = profile.populatedHeaders ?? {};
  const isOne = isServerlessConfig(config) ?? isServerless(profile);
  return { ...profile, populatedHeaders: isOne ? { ...headers, serverless: true } : headers };
}

/** None for a text that isn't the engine's JSON. */
function isServerlessConfig(text: string): boolean | null {
  const config = tryParsePlainJson(text);
  if (!isPlainObject(config) || !Array.isArray(config.outbounds)) return null;
  const { outbounds, endpoints } = config;
  if (Array.isArray(endpoints) && endpoints.length > 0) return false;
  return outbounds.every(isDirect) && !outbounds.every(isPlainDirect);
}

const isDirect = (outbound: JsonValue) => isPlainObject(outbound) && outbound.type === "direct";
