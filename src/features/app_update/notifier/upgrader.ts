import { appLogger } from "../../../core/logger/logger.ts";
import { appInfoProvider } from "../../../core/model/app_info_provider.ts";
import type { Device } from "../../../core/platform/device.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { provider } from "../../../core/state/provider.ts";
import { isNewerVersion } from "../model/is_newer_version.ts";

const logger = appLogger("Upgrader");

/** The app's listing in the store from which it was installed. */
export class Upgrader {
  readonly installedVersion: string;
  readonly #device: Device;

  constructor(device: Device, installedVersion: string) {
    this.#device = device;
    this.installedVersion = installedVersion;
  }

  /** None when the store has nothing newer, or can't be reached. */
  async newerVersion(): Promise<string | null> {
    try {
      const version = await this.#device.storeVersion();
      return version && isNewerVersion(version, this.installedVersion) ? version : null;
    } catch (error) {
      logger.debug(`the store's version is not available: ${error}`);
      return null;
    }
  }

  /** Never fails. */
  async openListing(): Promise<void> {
    const isOpened = await this.#device.openStoreListing().catch(() => false);
    if (!isOpened) logger.warning("the store did not open");
  }
}

/** Only the Google Play release has one. */
export const upgraderProvider = provider(
  (ref) => {
    const info = ref.watch(appInfoProvider, ({ value }) => value);
    return info?.release === "googlePlay" ? new Upgrader(ref.watch(platformProvider).device, info.version) : null;
  },
  { disposeDelay: 0 },
);
