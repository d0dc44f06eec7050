import { concatMap, distinctUntilChanged, map, type Observable } from "rxjs";
import { firstSoon } from "../../../core/db/first_soon.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { asyncProvider } from "../../../core/state/provider.ts";
import type { Reader } from "../../../core/state/ref.ts";
import { sameValue } from "../../../core/utils/same_value.ts";
import type { ProfileEntity } from "../model/profile_entity.ts";
import { type ProfileDao, profileDataSourceProvider } from "./profile_dao.ts";
import { toReadableEntity } from "./profile_entry_mapper.ts";
import { profilePathResolverProvider } from "./profile_path_resolver.ts";

const logger = appLogger("ActiveProfile");

/**
 * The profile that the connection uses, as it is at any time; none when there is no profile. It comes without the proxies
 * that the user has picked by hand while its file has none of them.
 */
export const activeProfileProvider = asyncProvider<ProfileEntity | null>((ref) => {
  logger.debug("watching active profile");
  return watchActive(ref, ref.watch(profileDataSourceProvider));
});

/** The active profile as it is stored by now, for who can't wait until the provider has seen a change. */
export const readActiveProfile = (ref: Reader): Promise<ProfileEntity | null> =>
  firstSoon(watchActive(ref, ref.read(profileDataSourceProvider)));

const watchActive = (ref: Reader, profiles: ProfileDao): Observable<ProfileEntity | null> =>
  profiles.watchActiveProfile().pipe(
    map((row) => row && toReadableEntity(row)),
    distinctUntilChanged<ProfileEntity | null>(sameValue), // an update of this one may have written only the file yet
    concatMap(async (profile) => {
      const { keepTags = [], ...choices } = profile?.userOverride ?? {};
      if (!profile || keepTags.length === 0 || (await hasAnyProxy(ref, profile.id, keepTags))) return profile;
      return { ...profile, userOverride: choices };
    }),
  );

/** Whether the profile's file has one of these proxies. Thousands take long to read, so a few are searched for first. */
async function hasAnyProxy(ref: Reader, id: string, tags: readonly string[]): Promise<boolean> {
  const { files } = ref.read(platformProvider);
  const path = ref.read(profilePathResolverProvider).file(id);
  const few = tags.slice(0, 10).map((tag) => JSON.stringify(tag));
  const texts = few.flatMap((tag) => [`"tag":${tag}`, `"tag": ${tag}`]);
  try {
    if (await files.contains(path, texts)) return true;
    // A provider may write them in another way, such as with escapes.
    const { readProfileProxies } = await import("./profile_proxy_list.ts");
    const all = new Set(tags);
    return (await readProfileProxies(files, path)).some(({ tag }) => all.has(tag));
  } catch (error) {
    logger.warning(`can not look for the picked proxies of profile [${id}]`, error);
    return true;
  }
}

export const hasAnyProfileProvider = asyncProvider((ref) =>
  ref
    .watch(profileDataSourceProvider)
    .watchProfilesCount()
    .pipe(map((count) => count > 0)),
);
