import { Subject } from "rxjs";
import { infraLogger } from "../logger/logger.ts";
import { platformProvider } from "../platform/platform_provider.ts";
import type { PreferenceArea, PreferenceStore, PreferenceValue } from "../platform/preference_store.ts";
import { asyncProvider } from "../state/provider.ts";

type Values = Map<string, PreferenceValue>;

export interface WriteOptions {
  /** Keeps a refusal from the user: the app writes for itself, or the caller has a message of its own. */
  readonly isQuiet?: boolean;
}

const logger = infraLogger("SharedPreferences");

/** The device's key-value store: read at once, written asynchronously. What the device refuses is not kept. */
export class SharedPreferences {
  /** Emits for each refused write that the user has to know of. */
  readonly refusals = new Subject<void>();
  readonly #store: PreferenceStore;
  readonly #values: Readonly<Record<PreferenceArea, Values>>;

  constructor(store: PreferenceStore, values: Readonly<Record<PreferenceArea, Values>>) {
    this.#store = store;
    this.#values = values;
  }

  static async load(store: PreferenceStore): Promise<SharedPreferences> {
    const load = async (area: PreferenceArea) => new Map(Object.entries(await store.load(area)));
    const plain = await load("plain");
    // Secrets can be made or asked for again, so the app starts without them.
    const secrets = await load("protected").catch((error): Values => {
      logger.warning("the protected preferences can't be read and count as empty", error);
      return new Map();
    });
    return new SharedPreferences(store, { plain, protected: secrets });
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
  async set(
    key: string,
    value: PreferenceValue | null,
    area: PreferenceArea = "plain",
    { isQuiet }: WriteOptions = {},
  ): Promise<void> {
    try {
      await this.#store.write(area, key, value);
    } catch (error) {
      if (!isQuiet) this.refusals.next();
      throw error;
    }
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
