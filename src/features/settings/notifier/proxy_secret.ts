import type { Ref } from "../../../core/state/ref.ts";
import { generateProxySecret } from "../../../core/utils/proxy_secret.ts";
import { ConfigOptions } from "../data/config_options.ts";

type Reader = Pick<Ref, "read">;

/** The local proxy asks for the secret from now on; there is one after this. */
export async function requireProxySecret(ref: Reader): Promise<void> {
  const hasSecret = ref.read(ConfigOptions.lanSharingPassword) !== "" || (await makeProxySecret(ref));
  if (hasSecret) await ref.read(ConfigOptions.localProxyAuth.notifier).update(true);
}

/** Whether it could be stored. */
export function makeProxySecret(ref: Reader): Promise<boolean> {
  return ref.read(ConfigOptions.lanSharingPassword.notifier).update(generateProxySecret());
}

export async function removeProxySecret(ref: Reader): Promise<void> {
  await ref.read(ConfigOptions.lanSharingPassword.notifier).update("");
  await ref.read(ConfigOptions.localProxyAuth.notifier).update(false);
}
