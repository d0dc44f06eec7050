import { PreferencesEntry } from "../preferences/preferences_entry.ts";
import { sharedPreferencesProvider } from "../preferences/shared_preferences.ts";
import { oneOf } from "../preferences/stored_form.ts";
import { requireValue } from "../state/async_value.ts";
import { Notifier } from "../state/notifier.ts";
import { notifierProvider } from "../state/provider.ts";

/** `black` is dark on a page whose pixels are off. */
export const appThemeModes = ["system", "light", "dark", "black"] as const;
export type AppThemeMode = (typeof appThemeModes)[number];

const entry = new PreferencesEntry<AppThemeMode>("theme_mode", "system", { form: oneOf(appThemeModes) });

export class ThemePreferences extends Notifier<AppThemeMode> {
  build() {
    return entry.read(this.ref.watch(sharedPreferencesProvider, requireValue));
  }

  /** The app changes at once; a failed write is forgotten with the next start. */
  async changeThemeMode(mode: AppThemeMode): Promise<void> {
    this.state = mode;
    await entry.write(requireValue(this.ref.read(sharedPreferencesProvider)), mode);
  }
}

export const themePreferencesProvider = notifierProvider(() => new ThemePreferences());
