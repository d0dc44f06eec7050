/*
 * Answers the app's questions about its device from switches, and writes down what the app asked
 * the device to do. The switches are read at each call, so a turned switch counts from the next
 * call on. Actions that depend on the user look at userAgrees: they are recorded only if it is
 * true, and the app gets the same value as its result. Processor, architecture and network
 * addresses come from the machine that runs this.
 */
import { availableParallelism, networkInterfaces } from "node:os";
import { basename } from "node:path";
import { filter } from "rxjs";
import packageInfo from "../../package.json" with { type: "json" };
import type { Device } from "../../src/core/platform/device.ts";
import type { InstalledApps } from "./installed_apps.ts";
import type { Recorded } from "./recorded.ts";
import type { Switches } from "./switches.ts";
import type { User } from "./user.ts";

export function createDeviceServices(
  switches: Switches,
  recorded: Recorded,
  user: User,
  installedApps: InstalledApps,
): Device {
  return {
    info: async () => ({
      appName: "Korvane",
      version: packageInfo.version,
      buildNumber: "1",
      operatingSystem: "android",
      operatingSystemVersion: switches.now.osVersion,
      architecture: process.arch,
      processors: availableParallelism(),
      executable: basename(process.execPath),
    }),
    // A copy, so that a caller who changes the list doesn't change the switches.
    locales: async () => [...switches.now.locales],
    timeZone: async () => switches.now.timeZone,
    networkInterfaces: async () =>
      Object.entries(networkInterfaces())
        .map(([name, all = []]) => ({ name, addresses: all.filter((a) => !a.internal).map(({ address }) => address) }))
        .filter(({ addresses }) => addresses.length > 0),

    installedApps: async () => installedApps.list(),
    appIcon: async (packageName) => installedApps.icon(packageName),

    readClipboard: async () => switches.now.clipboard,
    writeClipboard: async (clipboard) => switches.turn({ clipboard }),

    async openLink(uri) {
      if (switches.now.userAgrees) recorded.openedLinks.push(uri);
      return switches.now.userAgrees;
    },
    async share(content) {
      if (switches.now.userAgrees) recorded.shares.push(content);
      return switches.now.userAgrees;
    },
    pickFiles: async () => user.takePick(),
    async saveFile(name, content) {
      if (switches.now.userAgrees) recorded.savedFiles.push({ name, content });
      return switches.now.userAgrees;
    },

    async requestReview() {
      // A paused app gets "busy" and leaves no record; userAgrees plays no part here.
      if (switches.now.lifecycle === "paused") return "busy";
      recorded.openedScreens.push("store_review");
      return "requested";
    },
    storeVersion: async () => switches.now.storeVersion,
    async openStoreListing() {
      if (switches.now.userAgrees) recorded.openedScreens.push("store_listing");
      return switches.now.userAgrees;
    },

    // push returns the new length of the list, and void keeps that number from becoming the
    // result.
    haptic: async (strength) => void recorded.haptics.push(strength),
    requestHighestRefreshRate: async () => {},
    styleSystemBars: async (style) => void recorded.systemBars.push(style),

    // A null in the switch is held back, so listeners hear nothing until there is a state to tell.
    lifecycle: () => switches.watch("lifecycle").pipe(filter((state) => state !== null)),
    battery: () => switches.watch("battery").pipe(filter((state) => state !== null)),
    links: () => user.links,
  };
}
