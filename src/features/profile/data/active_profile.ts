import { map } from "rxjs";
import { appLogger } from "../../../core/logger/logger.ts";
import { asyncProvider } from "../../../core/state/provider.ts";
import type { ProfileEntity } from "../model/profile_entity.ts";
import { profileDataSourceProvider } from "./profile_dao.ts";
import { toReadableEntity } from "./profile_entry_mapper.ts";

const logger = appLogger("ActiveProfile");

/** The profile that the connection uses, as it is at any time; none when there is no profile. */
export const activeProfileProvider = asyncProvider<ProfileEntity | null>((ref) => {
  logger.debug("watching active profile");
  const rows = ref.watch(profileDataSourceProvider).watchActiveProfile();
  return rows.pipe(map((row) => row && toReadableEntity(row)));
});

export const hasAnyProfileProvider = asyncProvider((ref) =>
  ref
    .watch(profileDataSourceProvider)
    .watchProfilesCount()
    .pipe(map((count) => count > 0)),
);
