import type { Localization } from "@mui/material/locale";
import { asyncProvider } from "../state/provider.ts";
import { appLocales } from "./app_locale.ts";
import { localePreferencesProvider } from "./locale_preferences.ts";

/**
 * What Material UI says by itself, such as the name of an alert's closing button, for `createTheme`; in English where
 * it doesn't speak the app's language.
 */
export const toolkitTextsProvider = asyncProvider(async (ref): Promise<Localization> => {
  const locale = ref.watch(localePreferencesProvider);
  if (locale === "en") return {};
  const texts: Record<string, Localization> = await import("@mui/material/locale");
  const name = appLocales[locale].languageTag.replace("-", ""); // theirs are "faIR" and "ptBR"
  return Object.entries(texts).find(([key]) => key.startsWith(name))?.[1] ?? {};
});
