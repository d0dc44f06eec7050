export const appThemeModes = ["system", "light", "dark", "black"] as const;

export type AppThemeMode = (typeof appThemeModes)[number];
