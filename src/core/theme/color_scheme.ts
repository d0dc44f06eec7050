import {
  argbFromHex,
  DynamicScheme,
  Hct,
  hexFromArgb,
  TonalPalette,
  Variant,
} from "@material/material-color-utilities";
import type { ColorScheme, ColorSchemes } from "./seed_schemes.ts";

const materialRoles = [
  "primary",
  "onPrimary",
  "primaryContainer",
  "onPrimaryContainer",
  "secondary",
  "onSecondary",
  "secondaryContainer",
  "onSecondaryContainer",
  "tertiary",
  "onTertiary",
  "tertiaryContainer",
  "onTertiaryContainer",
  "error",
  "onError",
  "errorContainer",
  "onErrorContainer",
  "surface",
  "surfaceDim",
  "surfaceBright",
  "surfaceContainerLowest",
  "surfaceContainerLow",
  "surfaceContainer",
  "surfaceContainerHigh",
  "surfaceContainerHighest",
  "onSurface",
  "onSurfaceVariant",
  "outline",
  "outlineVariant",
  "inverseSurface",
  "inverseOnSurface",
  "inversePrimary",
  "scrim",
] as const satisfies readonly (keyof DynamicScheme)[];

type Palette = "primary" | "secondary" | "tertiary" | "neutral" | "neutralVariant";
type Palettes = Partial<Record<`${Palette}Palette`, TonalPalette>>;

/**
 * Every colour of the app, made from one. Too heavy for the start of the app, which therefore has its own colours ready
 * in `seed_schemes.json`; the test beside this file writes them when it runs with `-u`.
 */
export function schemesOfAccent(accent: number): ColorSchemes {
  const source = Hct.fromInt(accent);
  return schemes(source, { primaryPalette: TonalPalette.fromHct(source) }); // the standard palette greys every colour
}

/** Of Android's five palettes, from black to white in thirteen tones each. */
export function schemesOfPalette(colors: readonly number[]): ColorSchemes {
  const palette = (index: number) => {
    const tones = colors.slice(index * 13, index * 13 + 13).map((color) => Hct.fromInt(color));
    return TonalPalette.fromHct(tones.reduce((purest, tone) => (tone.chroma > purest.chroma ? tone : purest)));
  };
  const primaryPalette = palette(0);
  return schemes(primaryPalette.keyColor, {
    primaryPalette,
    secondaryPalette: palette(1),
    tertiaryPalette: palette(2),
    neutralPalette: palette(3),
    neutralVariantPalette: palette(4),
  });
}

const schemes = (source: Hct, palettes: Palettes) => ({
  light: colorScheme(false, source, palettes),
  dark: colorScheme(true, source, palettes),
});

function colorScheme(isDark: boolean, sourceColorHct: Hct, palettes: Palettes): ColorScheme {
  const scheme = new DynamicScheme({
    sourceColorHct,
    variant: Variant.TONAL_SPOT,
    contrastLevel: 0,
    isDark,
    errorPalette: TonalPalette.fromHueAndChroma(25, isDark ? 40 : 60), // a full red glares in the dark
    ...palettes,
  });
  const material = Object.fromEntries(materialRoles.map((role) => [role, hexFromArgb(scheme[role])]));
  const [success, onSuccess, successContainer, onSuccessContainer] = accentTones("#44a334", isDark);
  const [warning, onWarning, warningContainer, onWarningContainer] = accentTones("#e3a63a", isDark);
  return {
    ...(material as Record<(typeof materialRoles)[number], string>),
    connected: "#44a334", // the same in every mode, for fills and icons only: text needs `success`
    alarm: "#e5484d", // likewise: text needs `error`
    onAlarm: "#ffffff",
    caution: isDark ? "#ffc107" : "#c77c00", // the amber of a warning sign: text needs `warning`
    success,
    onSuccess,
    successContainer,
    onSuccessContainer,
    warning,
    onWarning,
    warningContainer,
    onWarningContainer,
  };
}

/** A colour of our own as Material shades an accent, calm enough for a list full of them. */
function accentTones(hex: string, isDark: boolean) {
  const palette = TonalPalette.fromHueAndChroma(Hct.fromInt(argbFromHex(hex)).hue, 30);
  const tone = (value: number) => hexFromArgb(palette.tone(value));
  return isDark
    ? ([tone(80), tone(20), tone(30), tone(90)] as const)
    : ([tone(40), tone(100), tone(90), tone(30)] as const);
}
