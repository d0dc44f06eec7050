import { appLocales } from "../../../core/localization/app_locale.ts";
import { localePreferencesProvider } from "../../../core/localization/locale_preferences.ts";
import { presentRegionName, regions } from "../../../core/localization/region.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useWatch } from "../../../core/state/react.tsx";

/** Names countries in the user's language by their two letters. */
export function useCountryName(): (code: string) => string {
  const t = useTranslations();
  const { languageTag } = appLocales[useWatch(localePreferencesProvider)];
  return (code) => {
    const region = regions.find((name) => name === code && name !== "other");
    if (region) return presentRegionName(region, t);
    try {
      return new Intl.DisplayNames([languageTag, "en"], { type: "region" }).of(code.toUpperCase()) ?? code;
    } catch {
      return code.toUpperCase(); // no code at all
    }
  };
}
