/*
 * Keeps the app's language in a notifier that starts from the stored key or, with none chosen,
 * from the device's languages. build watches what it reads, so the language is worked out anew
 * when the preferences or the device's answer change.
 */
import { appLogger } from "../logger/logger.ts";
import { platformProvider } from "../platform/platform_provider.ts";
import { PreferencesEntry } from "../preferences/preferences_entry.ts";
import { sharedPreferencesProvider } from "../preferences/shared_preferences.ts";
import { requireValue } from "../state/async_value.ts";
import { Notifier } from "../state/notifier.ts";
import { asyncProvider, notifierProvider } from "../state/provider.ts";
import { type AppLocale, appLocales } from "./app_locale.ts";
import { findDeviceLocale } from "./device_locale.ts";

const logger = appLogger("LocalePreferences");
const entry = new PreferencesEntry("locale", "");

/** A device that doesn't tell its languages is one that prefers none. */
export const deviceLocalesProvider = asyncProvider((ref) =>
  ref
    .watch(platformProvider)
    .device.locales()
    .catch((): string[] => []),
);

/** The language that the user chose, until then the device's. */
export class LocalePreferences extends Notifier<AppLocale> {
  build(): AppLocale {
    const stored = entry.read(this.ref.watch(sharedPreferencesProvider, requireValue));
    // Until the device has answered there is no value, and the empty list gives "en"; the watch
    // then brings a second build with the real tags.
    if (stored === "") return findDeviceLocale(this.ref.watch(deviceLocalesProvider).value ?? []);
    // "zh" is no key of appLocales, so without this line it would be logged as an error and give
    // "en".
    if (stored === "zh") return "zhCn";
    if (Object.hasOwn(appLocales, stored)) return stored as AppLocale;
    logger.error(`error setting locale: [${stored}]`);
    return "en";
  }

  async changeLocale(locale: AppLocale): Promise<void> {
    // Set before the await, so that readers see the new language without waiting for the write.
    this.state = locale;
    await entry.write(requireValue(this.ref.read(sharedPreferencesProvider)), locale);
  }
}

export const localePreferencesProvider = notifierProvider(() => new LocalePreferences());
