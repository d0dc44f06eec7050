import type { Localization } from "@mui/material/locale";
import { alpha, createTheme, type Direction, type Shadows } from "@mui/material/styles";
import { base } from "./base.ts";
import { buttons } from "./buttons.ts";
import { inputs } from "./inputs.ts";
import { transitions } from "./motion.ts";
import { navigation } from "./navigation.ts";
import { type ColorSchemes, seedSchemes } from "./seed_schemes.ts";
import { surfaces } from "./surfaces.ts";
import { typography } from "./typography.ts";
import "./types.ts";

interface ThemeOptions {
  /** `black` is dark on a page whose pixels are off. */
  look: "light" | "dark" | "black";
  direction?: Direction;
  /** The system's own colours, where it has some. */
  schemes?: ColorSchemes | null;
  /** What Material UI says by itself; English when left out. */
  toolkitTexts?: Localization;
}

/** Colours, type, shape and motion of Material 3, and Material UI's components in its look. */
export function createAppTheme({ look, direction = "ltr", schemes, toolkitTexts = {} }: ThemeOptions) {
  const mode = look === "light" ? "light" : "dark";
  const roles = (schemes ?? seedSchemes)[mode];
  return createTheme(
    {
      cssVariables: { cssVarPrefix: "md" },
      direction,
      palette: {
        ...roles,
        mode,
        primary: group(roles.primary, roles.onPrimary),
        secondary: group(roles.secondary, roles.onSecondary),
        error: group(roles.error, roles.onError),
        success: group(roles.success, roles.onSuccess),
        warning: group(roles.warning, roles.onWarning),
        info: group(roles.primary, roles.onPrimary),
        background: {
          default: { light: roles.surfaceContainerLow, dark: roles.surface, black: "#000000" }[look],
          paper: mode === "dark" ? roles.surfaceContainerHigh : roles.surfaceContainerLowest,
        },
        text: { primary: roles.onSurface, secondary: roles.onSurfaceVariant, disabled: alpha(roles.onSurface, 0.38) },
        divider: roles.outlineVariant,
        // Hover and focus are drawn once, by the state layer of MuiButtonBase.
        action: {
          active: roles.onSurfaceVariant,
          hover: "transparent",
          hoverOpacity: 0,
          focusOpacity: 0,
          disabled: alpha(roles.onSurface, 0.38),
          disabledBackground: alpha(roles.onSurface, 0.12),
        },
      },
      typography,
      shadows: ["none", ...Array(24).fill(floating)] as Shadows,
      shape: { borderRadius: 4 },
      breakpoints: { values: { xs: 0, sm: 600, md: 840, lg: 1200, xl: 1600 } },
      transitions,
      motion: { reducedMotion: "system" },
      focusVisible: { outlineWidth: 3 },
      components: { ...base, ...surfaces, ...buttons, ...inputs, ...navigation },
    },
    toolkitTexts,
  );
}

/** Tone tells surfaces apart; only menus and messages, which float over anything, have a shadow. */
const floating = "0 1px 2px rgb(0 0 0 / 0.3), 0 2px 6px 2px rgb(0 0 0 / 0.15)";

/** One colour at rest and under the pointer: the state layer makes the difference. */
const group = (main: string, contrastText: string) => ({ main, light: main, dark: main, contrastText });
