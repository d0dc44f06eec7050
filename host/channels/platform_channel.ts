import type { Recorded } from "../device/recorded.ts";
import type { Switches } from "../device/switches.ts";
import type { Channel } from "./channel.ts";

/** What only the operating system knows of the device. */
export const platformChannel = (switches: Switches, recorded: Recorded): Channel => ({
  name: "com.korvane.app/platform",
  invoke(method) {
    const { now } = switches;
    switch (method) {
      case "is_foldable":
        return now.foldable;
      case "is_television":
        return now.television;
      case "os_version":
        return now.osVersion;
      case "region_hints":
        return { network_country: now.networkCountry, sim_country: now.simCountry, time_zone: now.timeZone };
      case "open_vpn_settings":
        recorded.openedScreens.push("vpn_settings");
        return null;
      case "is_ignoring_battery_optimizations":
        return now.ignoringBatteryOptimizations;
      case "request_ignore_battery_optimizations":
        if (now.userAgrees) switches.turn({ ignoringBatteryOptimizations: true });
        return null;
      default:
        return null;
    }
  },
});
