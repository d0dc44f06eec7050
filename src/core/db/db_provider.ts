import { appDirectoriesProvider } from "../directories/app_directories_provider.ts";
import { platformProvider } from "../platform/platform_provider.ts";
import { requireValue } from "../state/async_value.ts";
import { provider } from "../state/provider.ts";
import { Db } from "./db.ts";

export const dbProvider = provider((ref) => {
  const { baseDir } = ref.watch(appDirectoriesProvider, requireValue);
  const db = new Db(ref.watch(platformProvider).database, `${baseDir}/db.sqlite`);
  ref.onDispose(() => db.close());
  return db;
});
