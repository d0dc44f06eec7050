/*
 * Opens the app's one database in the base directory and closes it when the provider is disposed
 * of.
 */
import { appDirectoriesProvider } from "../directories/app_directories_provider.ts";
import { platformProvider } from "../platform/platform_provider.ts";
import { Preferences } from "../preferences/preferences.ts";
import { sharedPreferencesProvider } from "../preferences/shared_preferences.ts";
import { requireValue } from "../state/async_value.ts";
import { provider } from "../state/provider.ts";
import { Db } from "./db.ts";

export const dbProvider = provider((ref) => {
  const { baseDir } = ref.watch(appDirectoriesProvider, requireValue);
  // The callback waits for the preferences to load before it reads the two lists. It uses `read`,
  // not `watch`, so a changed list doesn't replace the database.
  const db = new Db(ref.watch(platformProvider).database, `${baseDir}/db.sqlite`, async () => {
    await ref.read(sharedPreferencesProvider.future);
    return { include: ref.read(Preferences.includeApps), exclude: ref.read(Preferences.excludeApps) };
  });
  ref.onDispose(() => db.close());
  return db;
});
