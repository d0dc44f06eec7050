import { firstValueFrom, map, type Observable } from "rxjs";
import { appLogger } from "../../../core/logger/logger.ts";
import { asyncProvider } from "../../../core/state/provider.ts";
import type { Ref } from "../../../core/state/ref.ts";
import type { ProfileEntity } from "../model/profile_entity.ts";
import { type ProfileDao, profileDataSourceProvider } from "./profile_dao.ts";
import { toReadableEntity } from "./profile_entry_mapper.ts";

const logger = appLogger("ActiveProfile");

/** The profile that the connection uses, as it is at any time; none when there is no profile. */
export const activeProfileProvider = asyncProvider<ProfileEntity | null>((ref) => {
  logger.debug("watching active profile");
  return watchActive(ref.watch(profileDataSourceProvider));
});

/** The active profile as it is stored by now, for who can't wait until the provider has seen a change. */
export const readActiveProfile = (ref: Pick<Ref, "read">): Promise<ProfileEntity | null> =>
  firstValueFrom(watchActive(ref.read(profileDataSourceProvider)));

const watchActive = (profiles: ProfileDao): Observable<ProfileEntity | null> =>
  profiles.watchActiveProfile().pipe(map((row) => row && toReadableEntity(row)));

export const hasAnyProfileProvider = asyncProvider((ref) =>
  ref
    .watch(profileDataSourceProvider)
    .watchProfilesCount()
    .pipe(map((count) => count > 0)),
);
