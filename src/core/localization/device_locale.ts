import { type AppLocale, appLocales } from "./app_locale.ts";

const locales = Object.keys(appLocales) as AppLocale[];

/**
 * The app's language for what the device prefers, best first, as language tags. A country stands for its language
 * where the app lacks the preferred one: who reads Galician in Brazil reads Portuguese.
 */
export function findDeviceLocale(languageTags: readonly string[]): AppLocale {
  for (const tag of languageTags) {
    const { language, region } = parse(tag);
    const sameLanguage = locales.filter((locale) => parse(appLocales[locale].languageTag).language === language);
    const isSameRegion = (locale: AppLocale) => region && parse(appLocales[locale].languageTag).region === region;
    const found = sameLanguage.find(isSameRegion) ?? sameLanguage[0] ?? locales.find(isSameRegion);
    if (found) return found;
  }
  return "en";
}

/** Old codes become today's: "in" is Indonesian, "id". */
function parse(tag: string): { readonly language?: string; readonly region?: string | undefined } {
  try {
    return new Intl.Locale(tag);
  } catch {
    return {}; // such as "C", which stands for no language
  }
}
