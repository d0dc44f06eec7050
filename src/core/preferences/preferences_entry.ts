import { infraLogger } from "../logger/logger.ts";
import type { PreferenceArea, PreferenceValue } from "../platform/preference_store.ts";
import type { SharedPreferences, WriteOptions } from "./shared_preferences.ts";
import { formOf, type StoredForm } from "./stored_form.ts";

export interface PreferencesEntryOptions<T> extends WriteOptions {
  /** Needed where the default doesn't tell how a value is stored. */
  readonly form?: StoredForm<T>;
  readonly validator?: (value: NoInfer<T>) => boolean;
  /** "protected" for secrets. */
  readonly area?: PreferenceArea;
}

const logger = infraLogger("PreferencesEntry");

/** One key of the preference store, and what may stand under it. */
export class PreferencesEntry<T> {
  readonly key: string;
  readonly defaultValue: T;
  readonly form: StoredForm<T>;
  readonly isValid: (value: T) => boolean;
  readonly area: PreferenceArea;
  readonly #isQuiet: boolean;

  constructor(
    key: string,
    defaultValue: T,
    {
      form = formOf(defaultValue),
      validator = () => true,
      area = "plain",
      isQuiet = false,
    }: PreferencesEntryOptions<T> = {},
  ) {
    this.key = key;
    this.defaultValue = defaultValue;
    this.form = form;
    this.isValid = validator;
    this.area = area;
    this.#isQuiet = isQuiet;
  }

  /** The default stands in for a value that is missing or can't be used. */
  read(preferences: SharedPreferences, getDefault = () => this.defaultValue): T {
    return this.readStored(preferences) ?? getDefault();
  }

  readStored(preferences: SharedPreferences): T | null {
    const stored = preferences.get(this.key, this.area);
    if (stored === null) return null;
    try {
      const value = this.form.parse(stored);
      if (this.isValid(value)) return value;
    } catch (error) {
      logger.warning(`error getting preference[${this.key}]: ${error}`);
    }
    return null;
  }

  /** Whether the value was stored; never fails. */
  write(preferences: SharedPreferences, value: T, options: WriteOptions = {}): Promise<boolean> {
    return this.#store(preferences, options, () => {
      if (!this.isValid(value)) throw new Error("the value is not valid");
      return this.form.format(value);
    });
  }

  /** Whether the key is gone, so that the default applies. */
  remove(preferences: SharedPreferences, options: WriteOptions = {}): Promise<boolean> {
    return this.#store(preferences, options, () => null);
  }

  async #store(
    preferences: SharedPreferences,
    { isQuiet = this.#isQuiet }: WriteOptions,
    format: () => PreferenceValue | null,
  ): Promise<boolean> {
    try {
      await preferences.set(this.key, format(), this.area, { isQuiet });
      return true;
    } catch (error) {
      logger.warning(`error setting preference[${this.key}]`, error);
      return false;
    }
  }
}
