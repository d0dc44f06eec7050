import { appDirectoriesProvider } from "../directories/app_directories_provider.ts";
import { appInfoProvider } from "../model/app_info_provider.ts";
import type { Platform } from "../platform/platform.ts";
import { platformProvider } from "../platform/platform_provider.ts";
import { sharedPreferencesProvider } from "../preferences/shared_preferences.ts";
import { ProviderContainer } from "../state/container.ts";
import type { Override } from "../state/provider.ts";

/** A container on a device, with everything loaded that start-up loads for all others to read at once. */
export async function startForTest(
  platform: Platform,
  overrides: readonly Override[] = [],
): Promise<ProviderContainer> {
  const app = new ProviderContainer({
    overrides: [platformProvider.overrideWith(() => ({ build: () => platform })), ...overrides],
  });
  await app.read(appDirectoriesProvider.future);
  await app.read(appInfoProvider.future);
  await app.read(sharedPreferencesProvider.future);
  return app;
}
