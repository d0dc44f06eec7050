import type { PreferenceValue } from "../platform/preference_store.ts";

/** How the values of one type are stored. */
export interface StoredForm<T> {
  /** Throws for what it can't read. */
  readonly parse: (stored: PreferenceValue) => T;
  /** Null for what is stored as no value at all. */
  readonly format: (value: T) => PreferenceValue | null;
}

/** What a default says about the form: truth values, whole numbers and texts as they are, lists of texts as one text. */
export function formOf<T>(defaultValue: T): StoredForm<T> {
  return (Array.isArray(defaultValue) ? textList : plain(typeof defaultValue)) as StoredForm<unknown> as StoredForm<T>;
}

/** An enumeration by the names of its members, or by what `storedAs` gives for them. */
export function oneOf<T extends string>(
  members: readonly T[],
  storedAs: (member: T) => string = (member) => member,
): StoredForm<T> {
  return {
    parse(stored) {
      const found = members.find((member) => storedAs(member) === stored);
      if (found === undefined) throw new Error("not one of its values");
      return found;
    },
    format: storedAs,
  };
}

/** For a preference that may have no value: it is stored by its absence. */
export function optional<T>(form: StoredForm<T>): StoredForm<T | null> {
  return { parse: form.parse, format: (value) => (value === null ? null : form.format(value)) };
}

/** A form of its own on top of a text. */
export function asText<T>(parse: (text: string) => T | null, format: (value: T) => string): StoredForm<T> {
  return {
    parse(stored) {
      const value = typeof stored === "string" ? parse(stored) : null;
      if (value === null) throw new Error("not in its form");
      return value;
    },
    format,
  };
}

function plain(type: string): StoredForm<PreferenceValue> {
  return {
    parse(stored) {
      if (typeof stored !== type || (type === "number" && !Number.isSafeInteger(stored))) {
        throw new Error(`not a ${type}`);
      }
      return stored;
    },
    format: (value) => value,
  };
}

const textList = asText<readonly string[]>(
  (text) => (text === "" ? [] : text.split(";")),
  (texts) => texts.join(";"),
);
