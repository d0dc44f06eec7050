import type { Reader } from "../../../core/state/ref.ts";
import { generateProxySecret } from "../../../core/utils/proxy_secret.ts";
import { ConfigOptions } from "../data/config_options.ts";

/** Whether it could be stored. */
export function makeProxySecret(ref: Reader): Promise<boolean> {
  return ref.read(ConfigOptions.lanSharingPassword.notifier).update(generateProxySecret());
}

/** Nothing may require it any more, or another one would be made in its place. */
export async function removeProxySecret(ref: Reader): Promise<void> {
  const isOptional = await ref.read(ConfigOptions.localProxyAuth.notifier).update(false);
  if (isOptional) await ref.read(ConfigOptions.lanSharingPassword.notifier).update("");
}
