import { asyncProvider } from "../state/provider.ts";
import type { Reader } from "../state/ref.ts";
import { buildTranslations } from "./app_locale.ts";
import { deviceLocalesProvider, localePreferencesProvider } from "./locale_preferences.ts";
import { english, type Translations } from "./translations.ts";

/** The texts in the user's language; while another one loads, and when it can't be loaded, the last ones stay. */
export const translationsProvider = asyncProvider(async (ref) => {
  // Else the first screen would speak English until the device has answered.
  await ref.read(deviceLocalesProvider.future);
  return buildTranslations(ref.watch(localePreferencesProvider));
});

/** The texts at this moment, for what a service has to say. */
export const readTranslations = (ref: Reader): Translations => ref.read(translationsProvider).value ?? english;
