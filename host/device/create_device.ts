import { randomInt } from "node:crypto";
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join, resolve } from "node:path";
import type { Platform } from "../../src/core/platform/platform.ts";
import { serveChannels } from "../channels/serve_channels.ts";
import { Scenarios } from "../core/scenarios.ts";
import type { VpnService } from "../core/vpn_service.ts";
import { AppFolders } from "./app_folders.ts";
import { PageDatabase } from "./database.ts";
import { DesktopWindow } from "./desktop_window.ts";
import { createDeviceServices } from "./device_services.ts";
import { createFiles } from "./files.ts";
import { createHttpServer } from "./http_server.ts";
import { InstalledApps } from "./installed_apps.ts";
import { createNetwork } from "./network/create_network.ts";
import { Http2Client } from "./network/http2.ts";
import { createPreferenceStore } from "./preference_store.ts";
import { nothingRecorded } from "./recorded.ts";
import { Switches } from "./switches.ts";
import { User } from "./user.ts";

export type DevelopmentDevice = ReturnType<typeof createDevice>;

/** A page's way to the device; what the page left open ends with `disconnect`. */
interface ConnectedPlatform extends Platform {
  disconnect(): Promise<void>;
}

/** A whole device in this process. Without a directory it lives in a temporary one, until `close`. */
export function createDevice(options: { directory?: string } = {}) {
  const directory = resolve(options.directory ?? mkdtempSync(join(tmpdir(), "korvane-")));
  mkdirSync(directory, { recursive: true });
  const folders = new AppFolders(directory);
  if (!options.directory) keepPortsApart(folders);
  const switches = new Switches();
  const recorded = nothingRecorded();
  const user = new User(switches);
  const installedApps = new InstalledApps();
  const window = new DesktopWindow();
  const scenarios = new Scenarios();
  const http2 = new Http2Client();
  let openedService: Promise<VpnService> | undefined;
  const vpnService = () => {
    // Most tests get by without a core, which takes longer to load than they to run.
    openedService ??= import("../core/vpn_service.ts").then(
      (module) => new module.VpnService({ directories: folders.directories, scenarios }),
    );
    return openedService;
  };
  const pages = new Set<ConnectedPlatform>();

  const shared = {
    channels: serveChannels({ switches, recorded, user, vpnService }),
    preferences: createPreferenceStore(directory),
    files: createFiles(folders),
    network: createNetwork(http2),
    httpServer: createHttpServer(folders),
    device: createDeviceServices(switches, recorded, user, installedApps),
    desktop: window.desktop,
  };

  return {
    directory,
    /** What the device is and how it is doing. */
    switches,
    /** What the app asked for that a phone would do. */
    recorded,
    /** What the user does outside of the app. */
    user,
    installedApps,
    /** The window and the tray icon that the app would have on a desktop. */
    window,
    /** How the core misbehaves, and how fast its time runs. */
    scenarios,
    /** The platform host's side of the core. */
    vpnService,

    /** The button of the tunnel's notification, which has to say that the user wants no tunnel any more. */
    async stopFromNotification() {
      await shared.preferences.write("plain", "started_by_user", false);
      await (await vpnService()).stop();
    },

    /** One for each page. */
    connect(): ConnectedPlatform {
      const database = new PageDatabase(folders);
      const page: ConnectedPlatform = {
        ...shared,
        database,
        async disconnect() {
          pages.delete(page);
          await database.closeAll();
        },
      };
      pages.add(page);
      return page;
    },

    async close() {
      await Promise.all([...pages].map((page) => page.disconnect()));
      await (await openedService)?.close();
      http2.close();
      if (!options.directory) rmSync(directory, { recursive: true, force: true, maxRetries: 5 }); // something may still be written
    },
  };
}

/**
 * Devices of tests run side by side: the app finds ports for its cores that hardly any other one has, and none of those
 * from 20,000 on, where it puts its local proxy.
 */
function keepPortsApart({ directories }: AppFolders) {
  const front = 13_000 + 2 * randomInt(2000);
  writeFileSync(join(directories.baseDir, "grpc_ports.json"), JSON.stringify({ front, background: front + 1 }));
}
