import { argbFromHex, CorePalette, Hct } from "@material/material-color-utilities";
import { EMPTY } from "rxjs";
import { expect, test } from "vitest";
import type { Channels } from "../platform/channels.ts";
import { PlatformError } from "../platform/platform_error.ts";
import { schemesOfAccent } from "./color_scheme.ts";
import { readSystemColorSchemes } from "./system_color_schemes.ts";

test("the colours that the app starts with are those of its blue", async () => {
  const schemes = schemesOfAccent(0xff293ca0);
  await expect(`${JSON.stringify(schemes, null, 2)}\n`).toMatchFileSnapshot("seed_schemes.json");
});

const hueOf = (color: number) => Math.round(Hct.fromInt(color).hue);
const green = 0xff1b6d2f;
const { a1, a2, a3, n1, n2 } = CorePalette.of(green);
const tones = [0, 10, 20, 30, 40, 50, 60, 70, 80, 90, 95, 99, 100];
const wallpaper = [a1, a2, a3, n1, n2].flatMap((palette) => tones.map((tone) => palette.tone(tone) | 0));

test.each([
  ["a wallpaper's palette", { getCorePalette: wallpaper }, hueOf(green)],
  ["an accent colour where there is no palette", { getCorePalette: null, getAccentColor: green }, hueOf(green)],
  ["an accent colour where the palette is refused", { getAccentColor: green }, hueOf(green)],
  ["nowhere", { getCorePalette: null, getAccentColor: null }, null],
  ["nowhere when all is refused", {}, null],
])("the system's colours come from %s", async (_, answers: Record<string, unknown>, hue) => {
  const schemes = await readSystemColorSchemes({
    invoke: async (_channel: string, method: string) => {
      if (method in answers) return answers[method];
      throw new PlatformError("unavailable", method);
    },
    events: () => EMPTY,
  } as Channels);
  expect(schemes && hueOf(argbFromHex(schemes.light.primary))).toBe(hue);
});
