import { type ColorRole, seedSchemes } from "./seed_schemes.ts";

const variable = (path: string) => `var(--md-palette-${path})`;

/** Material UI keeps these in groups, under `main`. */
const grouped = ["primary", "secondary", "error", "success", "warning"];

const roles = Object.keys(seedSchemes.light).map((role) => [
  role,
  variable(grouped.includes(role) ? `${role}-main` : role),
]);

/** Every colour as its CSS variable: `color.surfaceContainer`. */
export const color = {
  ...(Object.fromEntries(roles) as Record<ColorRole, string>),
  page: variable("background-default"),
  card: variable("background-paper"),
};

/** Registered as colours, the variables fade by themselves when the theme changes, and the page stays in use. */
const fading = [
  ...Object.values(color),
  ...["text-primary", "text-secondary", "text-disabled", "divider"].map(variable),
].map((value) => value.slice("var(".length, -1));
export const colorFade = {
  ...Object.fromEntries(
    fading.map((name) => [`@property ${name}`, { syntax: '"<color>"', inherits: "true", initialValue: "transparent" }]),
  ),
  ":root": { transition: "200ms linear", transitionProperty: fading.join() },
};

/** Paints a surface and tells what lies on it: a slider cuts its gaps in this colour. */
export const surface = (value: string) => ({ "--surface": value, backgroundColor: "var(--surface)" });

/** What is chosen, in every list, menu, bar and group of buttons. */
export const chosen = { backgroundColor: color.secondaryContainer, color: color.onSecondaryContainer };

/** So much of one colour, and the rest of the other. */
export const mix = (of: string, percent: number, other: string) => `color-mix(in srgb, ${of} ${percent}%, ${other})`;

/** As much of a colour as lets what lies below shine through. */
export const tint = (of: string, percent: number) => mix(of, percent, "transparent");
