import { requireValue } from "../state/async_value.ts";
import { Notifier } from "../state/notifier.ts";
import { notifierProvider, type Provider } from "../state/provider.ts";
import type { Ref } from "../state/ref.ts";
import { PreferencesEntry, type PreferencesEntryOptions } from "./preferences_entry.ts";
import { type SharedPreferences, sharedPreferencesProvider, type WriteOptions } from "./shared_preferences.ts";

interface NotifierOptions<T> {
  /** Gives the value while none is stored; it may store one. */
  readonly defaultValueFunction?: (ref: Ref) => T;
  /** What an input offers to pick from. */
  readonly possibleValues?: readonly T[];
  /** Publishes a new value before it is stored, and keeps it for this run if it can't be: for mere ways of viewing. */
  readonly isOptimistic?: boolean;
}

export type PreferenceOptions<T> = PreferencesEntryOptions<T> & NotifierOptions<T>;

export type Preference<T> = Provider<T, PreferencesNotifier<T>>;
// biome-ignore lint/suspicious/noExplicitAny: stands for preferences of every type
export type AnyPreference = Preference<any>;

/** The state of one stored preference: unless it is optimistic, only what is stored is published. */
export class PreferencesNotifier<T> extends Notifier<T> {
  readonly entry: PreferencesEntry<T>;
  readonly possibleValues: readonly T[];
  readonly #defaultValueFunction: ((ref: Ref) => T) | undefined;
  readonly #isOptimistic: boolean;
  #preferences!: SharedPreferences;

  static create<T>(key: string, defaultValue: T, options: PreferenceOptions<T> = {}): Preference<T> {
    const entry = new PreferencesEntry(key, defaultValue, options);
    return notifierProvider(() => new PreferencesNotifier(entry, options));
  }

  /** A switch, off at first, that is dropped when nobody watches it. */
  static createAutoDispose(key: string): Preference<boolean> {
    const entry = new PreferencesEntry(key, false);
    return notifierProvider(() => new PreferencesNotifier(entry), { disposeDelay: 0 });
  }

  constructor(
    entry: PreferencesEntry<T>,
    { defaultValueFunction, possibleValues = [], isOptimistic = false }: NotifierOptions<T> = {},
  ) {
    super();
    this.entry = entry;
    this.possibleValues = possibleValues;
    this.#defaultValueFunction = defaultValueFunction;
    this.#isOptimistic = isOptimistic;
  }

  build(): T {
    this.#preferences = this.ref.watch(sharedPreferencesProvider, requireValue);
    const getDefault = this.#defaultValueFunction;
    return this.entry.read(this.#preferences, getDefault && (() => getDefault(this.ref)));
  }

  protected get preferences(): SharedPreferences {
    return this.#preferences;
  }

  /** Whether the value was stored; never fails. The user is told when the device refuses it. */
  async update(value: T, options?: WriteOptions): Promise<boolean> {
    if (this.#isOptimistic) this.state = value;
    const isStored = await this.entry.write(this.#preferences, value, options);
    if (isStored && !this.#isOptimistic) this.ref.invalidate(this.element.provider);
    return isStored;
  }

  /** Forgets the stored value, so that the default applies; answers whether it could. */
  async reset(options?: WriteOptions): Promise<boolean> {
    const isRemoved = await this.entry.remove(this.#preferences, options);
    if (isRemoved) this.ref.invalidate(this.element.provider);
    return isRemoved;
  }

  /** Whether the user may choose this value. */
  accepts(value: T): boolean {
    return this.entry.isValid(value);
  }
}
