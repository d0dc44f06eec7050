import type { Channels } from "./channels.ts";
import type { Database } from "./database.ts";
import type { Desktop } from "./desktop.ts";
import type { Device } from "./device.ts";
import type { Files } from "./files.ts";
import type { HttpServer } from "./http_server.ts";
import type { Network } from "./network.ts";
import type { PreferenceStore } from "./preference_store.ts";

/**
 * All that the app asks of the device that runs it. A call gives a promise, or an observable that starts with its
 * subscription and is cancelled with it. Refusals are a `PlatformError`.
 *
 * A new facility is one more method here, one file on the device's side, and nothing between them.
 */
export interface Platform {
  readonly channels: Channels;
  readonly preferences: PreferenceStore;
  readonly files: Files;
  readonly database: Database;
  readonly network: Network;
  readonly httpServer: HttpServer;
  readonly device: Device;
  readonly desktop: Desktop;
}
