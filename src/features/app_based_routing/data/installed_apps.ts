import { appLogger } from "../../../core/logger/logger.ts";
import type { AppPackageInfo } from "../../../core/platform/device.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { asyncProvider, family } from "../../../core/state/provider.ts";
import { appReturnsProvider } from "../../../core/utils/device/app_returns.ts";

const logger = appLogger("InstalledApps");

/** Every app on the device; none when the device doesn't tell. */
export const installedAppsProvider = asyncProvider((ref): Promise<readonly AppPackageInfo[]> => {
  ref.watch(appReturnsProvider); // the user may have installed or removed some
  const { device } = ref.watch(platformProvider);
  return device.installedApps().catch((error) => {
    logger.error(`Error fetching installed apps: ${error}`);
    return [];
  });
});

/** Their package names. */
export const installedPackagesProvider = asyncProvider(async (ref): Promise<ReadonlySet<string>> => {
  const apps = await ref.watch(installedAppsProvider.future);
  return new Set(apps.map(({ packageName }) => packageName));
});

/** An app's icon as a data URL; none for an app without one. */
export const appLogoProvider = family((packageName: string) =>
  asyncProvider((ref) =>
    ref
      .watch(platformProvider)
      .device.appIcon(packageName)
      .catch((error) => {
        logger.warning(`Error getting app info: ${error}`);
        return null;
      }),
  ),
);
