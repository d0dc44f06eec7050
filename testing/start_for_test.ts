import { appDirectoriesProvider } from "../src/core/directories/app_directories_provider.ts";
import { appInfoProvider } from "../src/core/model/app_info_provider.ts";
import type { Platform } from "../src/core/platform/platform.ts";
import { sharedPreferencesProvider } from "../src/core/preferences/shared_preferences.ts";
import { createContainer } from "../src/core/start_up/create_container.ts";
import type { ProviderContainer } from "../src/core/state/container.ts";
import type { Override } from "../src/core/state/provider.ts";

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
