import { appDirectoriesProvider } from "../directories/app_directories_provider.ts";
import { appInfoProvider } from "../model/app_info_provider.ts";
import type { Platform } from "../platform/platform.ts";
import { sharedPreferencesProvider } from "../preferences/shared_preferences.ts";
import type { ProviderContainer } from "../state/container.ts";
import type { Override } from "../state/provider.ts";
import { createContainer } from "./create_container.ts";

/** The app's container on a device, with everything loaded that start-up loads for all others to read at once. */
export async function startForTest(
  platform: Platform,
  overrides: readonly Override[] = [],
): Promise<ProviderContainer> {
  const app = createContainer(platform, { overrides });
  await app.read(appDirectoriesProvider.future);
  await app.read(appInfoProvider.future);
  await app.read(sharedPreferencesProvider.future);
  return app;
}
