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

/** An enumeration by the names of its members, or by those that a record gives them. */
export function oneOf<T extends string>(members: readonly T[] | Readonly<Record<T, string>>): StoredForm<T> {
  const names = (Array.isArray(members) ? Object.fromEntries(members.map((name) => [name, name])) : members) as {
    readonly [member in T]: string;
  };
  return {
    parse(stored) {
      const member = (Object.keys(names) as T[]).find((member) => names[member] === stored);
      if (member === undefined) throw new Error("not one of its values");
      return member;
    },
    format: (member) => names[member],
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

const textList: StoredForm<readonly string[]> = {
  parse(stored) {
    if (typeof stored === "string") return stored === "" ? [] : stored.split(";");
    if (Array.isArray(stored) && stored.every((item) => typeof item === "string")) return stored;
    throw new Error("not a list of texts");
  },
  format: (texts) => texts.join(";"),
};
