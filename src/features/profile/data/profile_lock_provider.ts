import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { asyncProvider, family } from "../../../core/state/provider.ts";
import { decodeTextBytes } from "../../../core/utils/text/decode_text.ts";
import { isEncryptedLink, type ProfileLock, protectionMarks, protectionOfContent } from "../model/profile_lock.ts";
import { profileDataSourceProvider } from "./profile_dao.ts";
import { profilePathResolverProvider } from "./profile_path_resolver.ts";

const sourceProvider = family((id: string) =>
  asyncProvider((ref) => ref.watch(profileDataSourceProvider).watchSource(id), { disposeDelay: 0 }),
);

/** How the stored configuration of the profile with this id is protected; read anew after each update of the profile. */
export const profileLockProvider = family((id: string) =>
  asyncProvider(
    async (ref): Promise<ProfileLock> => {
      const path = ref.watch(profilePathResolverProvider).file(id);
      const { files } = ref.watch(platformProvider);
      const source = await ref.watch(sourceProvider(id).future);
      const encryptedLink = isEncryptedLink(source?.url ?? "");
      try {
        // Thousands of proxies take long to read, and few profiles are protected.
        const isProtected = await files.contains(path, protectionMarks);
        const content = isProtected ? decodeTextBytes(await files.read(path)) : "";
        return { protection: protectionOfContent(content), encryptedLink };
      } catch {
        return { protection: "none", encryptedLink };
      }
    },
    { disposeDelay: 0 },
  ),
);
