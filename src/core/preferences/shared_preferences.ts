import { platformProvider } from "../platform/platform_provider.ts";
import type { PreferenceArea, PreferenceStore, PreferenceValue } from "../platform/preference_store.ts";
import { asyncProvider } from "../state/provider.ts";

type Values = Map<string, PreferenceValue>;

/** The device's key-value store: read at once, written asynchronously. What the device refuses is not kept. */
export class SharedPreferences {
  readonly #store: PreferenceStore;
  readonly #values: Readonly<Record<PreferenceArea, Values>>;

  constructor(store: PreferenceStore, values: Readonly<Record<PreferenceArea, Values>>) {
    this.#store = store;
    this.#values = values;
  }

  static async load(store: PreferenceStore): Promise<SharedPreferences> {
    const load = async (area: PreferenceArea) => new Map(Object.entries(await store.load(area)));
    return new SharedPreferences(store, { plain: await load("plain"), protected: await load("protected") });
  }

  keys(area: PreferenceArea = "plain"): string[] {
    return [...this.#values[area].keys()];
  }

  get(key: string, area: PreferenceArea = "plain"): PreferenceValue | null {
    return this.#values[area].get(key) ?? null;
  }

  getString(key: string): string | null {
    const value = this.get(key);
    return typeof value === "string" ? value : null;
  }

  /** Null removes the key. */
  async set(key: string, value: PreferenceValue | null, area: PreferenceArea = "plain"): Promise<void> {
    await this.#store.write(area, key, value);
    if (value === null) this.#values[area].delete(key);
    else this.#values[area].set(key, value);
  }

  setString(key: string, text: string): Promise<void> {
    return this.set(key, text);
  }

  remove(key: string): Promise<void> {
    return this.set(key, null);
  }
}

/** Start-up waits for it; from then on its value is there. */
export const sharedPreferencesProvider = asyncProvider((ref) =>
  SharedPreferences.load(ref.watch(platformProvider).preferences),
);
