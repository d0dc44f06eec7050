import { provider } from "../../../core/state/provider.ts";
import type { Reader } from "../../../core/state/ref.ts";
import { valueOrThrow } from "../../../core/utils/result.ts";
import type { OutboundInfo } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { isHiddenTag } from "../../../singbox/model/outbound_tags.ts";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { profileLockProvider } from "../../profile/data/profile_lock_provider.ts";
import { profileRepositoryProvider } from "../../profile/data/profile_repository.ts";
import type { ProfileLock } from "../../profile/model/profile_lock.ts";
import { singleProxyConfig } from "../model/single_proxy_config.ts";

const isOpen = ({ protection, encryptedLink }: ProfileLock) => protection === "none" && !encryptedLink;

/** Whether the user may see how the active profile's proxies are configured; not before that is known. */
export const isActiveProfileOpenProvider = provider(
  (ref) => {
    const profile = ref.watch(activeProfileProvider, ({ value }) => value);
    if (!profile) return profile === null;
    return ref.watch(profileLockProvider(profile.id), (lock) => lock.kind === "data" && isOpen(lock.value));
  },
  { disposeDelay: 0 },
);

/** Whether the outbound is something that connects to a server. */
export const isServer = ({ type }: OutboundInfo): boolean => !["direct", "block", "dns"].includes(type.toLowerCase());

export const isShareable = (outbound: OutboundInfo): boolean =>
  !outbound.isGroup && !isHiddenTag(outbound.tag) && isServer(outbound);

/** The configuration of one proxy of the active profile; throws when there is none to give. */
export async function readSingleProxy(ref: Reader, outbound: OutboundInfo): Promise<string> {
  const profile = await ref.read(activeProfileProvider.future);
  if (!profile) throw new Error("no active profile");
  // The engine's configuration is in the clear even where the profile is not.
  const lock = await ref.read(profileLockProvider(profile.id).future);
  if (!isOpen(lock)) throw new Error("the active profile is protected");
  const profiles = await ref.read(profileRepositoryProvider.future);
  const stored = singleProxyConfig(outbound, { raw: valueOrThrow(await profiles.getRawConfig(profile.id)) });
  if (stored) return stored;
  const generated = valueOrThrow(await profiles.generateConfig(profile.id));
  const config = singleProxyConfig(outbound, { generated });
  if (!config) throw new Error(`proxy [${outbound.tag}] not found in the profile`);
  return config;
}

/** Makes a profile of its own from one proxy, and gives its id. */
export async function copyToProfile(ref: Reader, outbound: OutboundInfo, name: string): Promise<string> {
  const config = await readSingleProxy(ref, outbound);
  const profiles = await ref.read(profileRepositoryProvider.future);
  return valueOrThrow(await profiles.addLocal(config, { name }));
}
