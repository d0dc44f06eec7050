import type { Switches } from "../device/switches.ts";
import type { ChannelHandlers } from "./channel.ts";

/** This device has no wallpaper, but the switch `accentColor` gives it an accent colour. */
export const dynamicColorChannel = (switches: Switches): ChannelHandlers<"com.korvane.app/dynamic_color"> => ({
  getCorePalette: () => null,
  getAccentColor() {
    const [, rgb] = /^\s*#?([\da-f]{6})\s*$/i.exec(switches.now.accentColor ?? "") ?? [];
    return rgb ? Number.parseInt(`ff${rgb}`, 16) : null;
  },
});
