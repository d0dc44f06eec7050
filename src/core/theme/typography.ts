import type { TypographyStyle } from "@mui/material/styles";

const fontFamily = '"Korvane", system-ui, sans-serif';

/** Size and line height in pixels, weight. */
const scale = {
  displayLarge: [57, 64, 400],
  displayMedium: [45, 52, 400],
  displaySmall: [36, 44, 400],
  headlineLarge: [32, 40, 400],
  headlineMedium: [28, 36, 400],
  headlineSmall: [24, 32, 400],
  titleLarge: [22, 28, 500],
  titleMedium: [16, 24, 500],
  titleSmall: [14, 20, 500],
  bodyLarge: [16, 24, 400],
  bodyMedium: [14, 20, 400],
  bodySmall: [12, 16, 400],
  labelLarge: [14, 20, 500],
  labelMedium: [12, 16, 500],
  labelSmall: [11, 16, 500],
} as const;

export type TypeRole = keyof typeof scale;
export const typeRoles = Object.keys(scale) as TypeRole[];

const roles = Object.fromEntries(
  Object.entries(scale).map(([role, [size, lineHeight, fontWeight]]) => [
    role,
    {
      fontFamily,
      fontSize: `${size / 16}rem`,
      lineHeight: lineHeight / size,
      fontWeight,
      letterSpacing: 0, // anything else tears Arabic letters apart
      textTransform: "none",
    },
  ]),
) as Record<TypeRole, TypographyStyle>;

export const typography = {
  fontFamily,
  ...roles,
  // What Material UI's own components ask for.
  h5: roles.headlineSmall,
  h6: roles.titleLarge,
  subtitle1: roles.titleMedium,
  subtitle2: roles.titleSmall,
  body1: roles.bodyLarge,
  body2: roles.bodyMedium,
  button: roles.labelLarge,
  caption: roles.bodySmall,
  overline: roles.labelMedium,
};
