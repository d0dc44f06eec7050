import type { Channels } from "./channels.ts";
import type { Database } from "./database.ts";
import type { Desktop } from "./desktop.ts";
import type { Device } from "./device.ts";
import type { Files } from "./files.ts";
import type { HttpServer } from "./http_server.ts";
import type { Network } from "./network.ts";
import type { PreferenceStore } from "./preference_store.ts";

/**
 * The page reaches the device that runs it through this interface; README.md beside this file explains how to serve it.
 * A method returns a promise, or an observable whose work starts on subscribing and ends on unsubscribing. A refused
 * call fails with a `PlatformError`.
 *
 * A new method needs its declaration here and its implementation on the device. One that returns an observable also
 * goes into `streamMethods`.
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
