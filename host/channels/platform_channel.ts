import type { Recorded } from "../device/recorded.ts";
import type { Switches } from "../device/switches.ts";
import type { ChannelHandlers } from "./channel.ts";

/** Answers for the operating system, as the device's switches are set. */
export const platformChannel = (
  switches: Switches,
  recorded: Recorded,
): ChannelHandlers<"com.korvane.app/platform"> => ({
  is_foldable: () => switches.now.foldable,
  is_television: () => switches.now.television,
  os_version: () => switches.now.osVersion,
  region_hints() {
    const { networkCountry, simCountry, timeZone } = switches.now;
    return { network_country: networkCountry, sim_country: simCountry, time_zone: timeZone };
  },
  open_vpn_settings() {
    recorded.openedScreens.push("vpn_settings");
    return null;
  },
  is_ignoring_battery_optimizations: () => switches.now.ignoringBatteryOptimizations,
  request_ignore_battery_optimizations() {
    if (switches.now.userAgrees) switches.turn({ ignoringBatteryOptimizations: true });
    return null;
  },
});
