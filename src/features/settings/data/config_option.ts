import type { JsonObject, JsonValue } from "@bufbuild/protobuf";
import { PreferencesEntry } from "../../../core/preferences/preferences_entry.ts";
import { type PreferenceOptions, PreferencesNotifier } from "../../../core/preferences/preferences_notifier.ts";
import { Provider } from "../../../core/state/provider.ts";

export interface ConfigOptionSettings<T> extends PreferenceOptions<T> {
  /** Its path in the options that the core receives, its own key when left out; null for what the core never gets. */
  readonly sentAs?: string | null;
  /** What the core calls the members of an enumeration that is stored by other names. */
  readonly coreNames?: Readonly<Record<string, string>>;
  /** False for what is not exported, imported and reset with the others. */
  readonly isShared?: boolean;
  /** A text of the user's own, which an anonymous export leaves out. */
  readonly isPersonal?: boolean;
  /** For an option that has more to do than to store its value. */
  readonly notifier?: new (
    entry: PreferencesEntry<T>,
    settings: PreferenceOptions<T>,
  ) => PreferencesNotifier<T>;
}

// biome-ignore lint/suspicious/noExplicitAny: stands for options of every type
export type AnyConfigOption = ConfigOption<any>;

/** One stored preference that decides about the connection. */
export class ConfigOption<T> extends Provider<T, PreferencesNotifier<T>> {
  readonly entry: PreferencesEntry<T>;
  readonly isShared: boolean;
  readonly isPersonal: boolean;
  readonly #path: readonly string[] | null;
  readonly #coreNames: Readonly<Record<string, string>> | undefined;

  constructor(key: string, defaultValue: T, settings: ConfigOptionSettings<T> = {}) {
    const { sentAs = key, coreNames, isShared = true, isPersonal = false, notifier = PreferencesNotifier } = settings;
    const entry = new PreferencesEntry(key, defaultValue, settings);
    super(() => new notifier(entry, settings));
    this.entry = entry;
    this.isShared = isShared;
    this.isPersonal = isPersonal;
    this.#path = sentAs?.split(".") ?? null;
    this.#coreNames = coreNames;
  }

  /** The stored form, but a list as a list. */
  toJson(value: T): JsonValue {
    return (Array.isArray(value) ? value : this.entry.form.format(value)) as JsonValue;
  }

  /** What the value adds to the core's options. */
  toCoreOptions(value: T): JsonObject {
    if (!this.#path) return {};
    const sent = this.#coreNames?.[value as string] ?? this.toJson(value);
    return this.#path.reduceRight<JsonValue>((inner, key) => ({ [key]: inner }), sent) as JsonObject;
  }
}
