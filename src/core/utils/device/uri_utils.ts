import { appLogger } from "../../logger/logger.ts";
import type { Device } from "../../platform/device.ts";
import { platformProvider } from "../../platform/platform_provider.ts";
import { provider } from "../../state/provider.ts";

const logger = appLogger("UriUtils");

/** With these, a link from outside could run code or reach the app's own files. */
const neverOpened = ["javascript", "data", "file", "content", "blob", "intent"];

/** Hands addresses and files to other apps. */
export class UriUtils {
  readonly #device: Device;

  constructor(device: Device) {
    this.#device = device;
  }

  /** Whether another app opened it; never fails. */
  async tryLaunch(uri: string): Promise<boolean> {
    logger.debug(`launching [${uri}]`);
    const scheme = /^([a-z][a-z\d+.-]*):/i.exec(uri)?.[1]?.toLowerCase();
    try {
      if (scheme && !neverOpened.includes(scheme) && (await this.#device.openLink(uri))) return true;
      logger.warning(`no app opened [${uri}]`);
    } catch (error) {
      logger.warning(`error launching [${uri}]`, error);
    }
    return false;
  }

  /** True only when the share sheet reports success. */
  async tryShareText(text: string): Promise<boolean> {
    try {
      return await this.#device.share({ text });
    } catch (error) {
      logger.warning("error sharing a text", error);
      return false;
    }
  }

  /** Takes a file URI or a plain path; true only when the share sheet reports success. */
  async tryShareFile(uri: string, mimeType?: string, text?: string): Promise<boolean> {
    try {
      const path = uri.startsWith("file:") ? decodeURIComponent(new URL(uri).pathname) : uri;
      return await this.#device.share({ path, mimeType, text });
    } catch (error) {
      logger.warning(`error sharing file [${uri}]: ${error}`);
      return false;
    }
  }
}

export const uriUtilsProvider = provider((ref) => new UriUtils(ref.watch(platformProvider).device));
