import { PreferencesEntry } from "./preferences_entry.ts";
import type { SharedPreferences } from "./shared_preferences.ts";

type Step = (preferences: SharedPreferences) => Promise<void>;

const nothingToChange: Step = async () => {};

/** Each brings the stored preferences from the version of its index to the next. */
const steps = Array<Step>(5).fill(nothingToChange);

const version = new PreferencesEntry("preferences_version", 0, { validator: (number) => number >= 0 });

/** Those of a newer app stay as they are. */
export async function migratePreferences(preferences: SharedPreferences): Promise<void> {
  const stored = version.read(preferences);
  for (const [index, step] of steps.entries()) {
    if (index < stored) continue;
    await step(preferences);
    await version.write(preferences, index + 1);
  }
}
