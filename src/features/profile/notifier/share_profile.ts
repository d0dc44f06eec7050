import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { LinkParser } from "../../../core/utils/addresses/link_parser.ts";
import { valueOrThrow } from "../../../core/utils/result.ts";
import { profileLockProvider } from "../data/profile_lock_provider.ts";
import { profileRepositoryProvider } from "../data/profile_repository.ts";
import type { ProfileEntity } from "../model/profile_entity.ts";

/** A subscription goes out as its link, any other profile as its configuration. */
export async function shareProfile(app: ProviderContainer, profile: ProfileEntity): Promise<void> {
  const { id, name } = profile;
  const profiles = await app.read(profileRepositoryProvider.future);
  const { protection, encryptedLink } = await app.read(profileLockProvider(id).future);
  const url = profile.type === "remote" ? profile.url : "";
  const link = encryptedLink ? url : LinkParser.generateSubShareLink(url, name);
  // A link can be read even if the configuration that it leads to is protected.
  const isEncrypted = encryptedLink || (!link && protection !== "none");
  return app.read(dialogNotifierProvider).showShareProfile({
    kind: isEncrypted ? "encrypted" : link ? "link" : "profile",
    name,
    // As it is stored: what the engine makes of it has secrets of this device.
    load: async () => link || valueOrThrow(await profiles.getRawConfig(id)),
  });
}
