import schemes from "./seed_schemes.json";

export type ColorRole = keyof typeof schemes.light;
export type ColorScheme = Readonly<Record<ColorRole, string>>;
export type ColorSchemes = Readonly<Record<"light" | "dark", ColorScheme>>;

/** The app's own colours, made from its blue. */
export const seedSchemes: ColorSchemes = schemes;
