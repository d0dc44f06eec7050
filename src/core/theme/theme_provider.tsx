import createCache from "@emotion/cache";
import { CacheProvider } from "@emotion/react";
import CssBaseline from "@mui/material/CssBaseline";
import type { Localization } from "@mui/material/locale";
import { ThemeProvider } from "@mui/material/styles";
import useMediaQuery from "@mui/material/useMediaQuery";
import rtlPlugin from "@mui/stylis-plugin-rtl";
import { type ReactNode, useLayoutEffect, useMemo } from "react";
import { type AppLocale, appLocales, directionOf } from "../localization/app_locale.ts";
import type { ColorSchemes } from "./seed_schemes.ts";
import { createAppTheme } from "./theme.ts";
import type { AppThemeMode } from "./theme_preferences.ts";
import "./fonts.css";

/** From right to left the plugin mirrors every left and right in Material UI's styles and ours. */
const caches = {
  ltr: createCache({ key: "ltr" }),
  rtl: createCache({ key: "rtl", stylisPlugins: [rtlPlugin] }),
};

interface Props {
  mode: AppThemeMode;
  locale: AppLocale;
  schemes?: ColorSchemes | null;
  /** What Material UI says by itself, in the same language. */
  toolkitTexts?: Localization;
  children: ReactNode;
}

export function AppThemeProvider({ mode, locale, schemes, toolkitTexts, children }: Props) {
  const isSystemDark = useMediaQuery("(prefers-color-scheme: dark)", { noSsr: true });
  const look = mode === "system" ? (isSystemDark ? "dark" : "light") : mode;
  const direction = directionOf(locale);
  const theme = useMemo(
    () => createAppTheme({ look, direction, schemes, toolkitTexts }),
    [look, direction, schemes, toolkitTexts],
  );
  useLayoutEffect(() => {
    Object.assign(document.documentElement, { lang: appLocales[locale].languageTag, dir: theme.direction });
  }, [locale, theme]);
  return (
    <CacheProvider value={caches[theme.direction]}>
      <ThemeProvider theme={theme} storageManager={null}>
        <CssBaseline />
        {children}
      </ThemeProvider>
    </CacheProvider>
  );
}
