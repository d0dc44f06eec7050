import { PreferencesEntry } from "../../../core/preferences/preferences_entry.ts";
import { type SharedPreferences, sharedPreferencesProvider } from "../../../core/preferences/shared_preferences.ts";
import { requireValue } from "../../../core/state/async_value.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";

/** The draft is stored at every key press, and the report can be sent without that. */
const entry = new PreferencesEntry("report-draft", "", { isQuiet: true });

/** What the user has written for a problem report that isn't sent yet. */
export class ReportDraftNotifier extends Notifier<string> {
  build(): string {
    return entry.read(this.#preferences);
  }

  async update(text: string): Promise<void> {
    if (text === this.state) return;
    this.state = text;
    await (text.trim() ? entry.write(this.#preferences, text) : entry.remove(this.#preferences));
  }

  clear(): Promise<void> {
    return this.update("");
  }

  get #preferences(): SharedPreferences {
    return requireValue(this.ref.read(sharedPreferencesProvider));
  }
}

export const reportDraftProvider = notifierProvider(() => new ReportDraftNotifier());
