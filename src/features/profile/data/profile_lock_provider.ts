import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { type AsyncProvider, asyncProvider } from "../../../core/state/provider.ts";
import { decodeTextBytes } from "../../../core/utils/text/decode_text.ts";
import type { ProfileEntity } from "../model/profile_entity.ts";
import { isEncryptedLink, type ProfileLock, protectionMarks, protectionOfContent } from "../model/profile_lock.ts";
import { profilePathResolverProvider } from "./profile_path_resolver.ts";

const providers = new Map<string, AsyncProvider<ProfileLock>>();

/** How a profile's stored configuration is protected; read anew after each update of the profile. */
export function profileLockProvider(profile: ProfileEntity): AsyncProvider<ProfileLock> {
  const encryptedLink = profile.type === "remote" && isEncryptedLink(profile.url);
  const key = [profile.id, profile.lastUpdate.getTime(), encryptedLink].join();
  const known = providers.get(key);
  if (known) return known;
  const made = asyncProvider(async (ref): Promise<ProfileLock> => {
    const path = ref.watch(profilePathResolverProvider).file(profile.id);
    const { files } = ref.watch(platformProvider);
    try {
      // Thousands of proxies take long to read, and few profiles are protected.
      const isProtected = await files.contains(path, protectionMarks);
      const content = isProtected ? decodeTextBytes(await files.read(path)) : "";
      return { protection: protectionOfContent(content), encryptedLink };
    } catch {
      return { protection: "none", encryptedLink };
    }
  });
  providers.set(key, made);
  return made;
}
