import { type SharedPreferences, sharedPreferencesProvider } from "../../../core/preferences/shared_preferences.ts";
import { requireValue } from "../../../core/state/async_value.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";

const key = "report-draft";

/** What the user has written for a problem report that isn't sent yet. */
export class ReportDraftNotifier extends Notifier<string> {
  build(): string {
    return this.#preferences.getString(key) ?? "";
  }

  async update(text: string): Promise<void> {
    if (text === this.state) return;
    this.state = text;
    await (text.trim() ? this.#preferences.setString(key, text) : this.#preferences.remove(key));
  }

  clear(): Promise<void> {
    return this.update("");
  }

  get #preferences(): SharedPreferences {
    return requireValue(this.ref.read(sharedPreferencesProvider));
  }
}

export const reportDraftProvider = notifierProvider(() => new ReportDraftNotifier());
