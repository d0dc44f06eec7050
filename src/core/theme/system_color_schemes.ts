import type { MethodChannels } from "../platform/channel_table.ts";
import type { Channels } from "../platform/channels.ts";
import { PlatformError } from "../platform/platform_error.ts";
import { platformProvider } from "../platform/platform_provider.ts";
import { asyncProvider } from "../state/provider.ts";
import type { ColorSchemes } from "./seed_schemes.ts";

const channel = "com.korvane.app/dynamic_color";

/** The colours that the user's wallpaper gives the system, or those of its accent colour; null where it has neither. */
export async function readSystemColorSchemes(channels: Channels): Promise<ColorSchemes | null> {
  const ask = (method: keyof MethodChannels[typeof channel]) =>
    channels.invoke(channel, method).catch((error: unknown) => {
      if (error instanceof PlatformError) return null;
      throw error;
    });
  const palette = await ask("getCorePalette");
  const colors = Array.isArray(palette) ? palette : await ask("getAccentColor");
  if (colors === null || colors === undefined) return null;
  const { schemesOfAccent, schemesOfPalette } = await import("./color_scheme.ts"); // only now: it is large
  return Array.isArray(colors) ? schemesOfPalette(colors) : schemesOfAccent(colors as number);
}

export const systemColorSchemesProvider = asyncProvider((ref) =>
  readSystemColorSchemes(ref.watch(platformProvider).channels),
);
