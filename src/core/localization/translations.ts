import englishTexts from "../../gen/translations/translations_en.ts";
import type { AppLocale } from "./app_locale.ts";
import { choosePlural, type PluralForms } from "./plural.ts";

/** The texts of one language; the compiler takes their keys and the names of their values from the English ones. */
export type Translations = Typed<typeof englishTexts> & { readonly $meta: Meta };

interface Meta {
  readonly locale: AppLocale;
  /** The text of a dotted key ("common.ok"), or the function that makes it of its values; for where only a key is at hand. */
  readonly lookup: (key: string) => string | ((values: never) => unknown) | undefined;
}

type Value = string | number | bigint;

type Typed<T> = T extends string
  ? TypedText<T>
  : T extends { plural: infer Count extends string; other: infer Other extends string }
    ? (values: { readonly [K in Count]: number } & { readonly [K in Exclude<ValuesOf<Other>, Count>]: Value }) => string
    : T extends readonly string[]
      ? readonly string[]
      : { readonly [K in keyof T]: Typed<T[K]> };

type TypedText<T extends string> = [TagsOf<T>] extends [never]
  ? [ValuesOf<T>] extends [never]
    ? string
    : (values: { readonly [K in ValuesOf<T>]: Value }) => string
  : <Span>(taps: { readonly [K in TagsOf<T>]: (text: string) => Span }) => readonly (string | Span)[];

type ValuesOf<T> = T extends `${string}{${infer Name}}${infer Rest}`
  ? (Name extends `@${string}` ? never : Name) | ValuesOf<Rest>
  : never;

type TagsOf<T> = T extends `${string}</${infer Name}>${infer Rest}` ? Name | TagsOf<Rest> : never;

type Entry = string | readonly string[] | Plural | TextGroup;
type Plural = PluralForms & { readonly plural: string };
/** A language's data file, or a group in it. */
export interface TextGroup {
  readonly [key: string]: Entry;
}

/** Groups come into being when they are first read: most screens need a handful of the three hundred. */
export function createTranslations(locale: AppLocale, texts: TextGroup = {}, isRightToLeft = false): Translations {
  const ownLanguage = locale.slice(0, 2);

  function createGroup(english: TextGroup, own: TextGroup): object {
    const group = {};
    for (const key of Object.keys({ ...english, ...own })) {
      defineLazily(group, key, () => {
        const entry = own[key] ?? (english[key] as Entry);
        if (isGroup(entry)) return createGroup((english[key] ?? {}) as TextGroup, (own[key] ?? {}) as TextGroup);
        return read(entry, key in own ? ownLanguage : "en");
      });
    }
    return group;
  }

  function read(entry: Exclude<Entry, TextGroup>, language: string): unknown {
    const write = (text: string, values?: Values) =>
      isRightToLeft && language === "en" ? leftToRight(fill(text, values)) : fill(text, values);
    if (typeof entry === "string") {
      if (entry.includes("</")) return (taps: Taps) => createSpans(write(entry), taps);
      return /\{\w/.test(entry) ? (values: Values) => write(entry, values) : write(entry);
    }
    if ("plural" in entry) {
      return (values: Values) => write(choosePlural(language, Number(values[entry.plural]), entry), values);
    }
    return entry.map((item) => write(item));
  }

  function fill(text: string, values: Values = {}): string {
    return text.replace(/\{(@?)([\w.]+)\}/g, (_, link, name) => String(link ? lookup(name) : values[name]));
  }

  function lookup(key: string) {
    let found: unknown = translations;
    for (const name of key.split(".")) {
      // Neither a list's length nor `$meta` is enumerable.
      if (typeof found !== "object" || !Object.prototype.propertyIsEnumerable.call(found, name)) return undefined;
      found = (found as Record<string, unknown>)[name];
    }
    return typeof found === "object" ? undefined : (found as ReturnType<Meta["lookup"]>);
  }

  const translations = createGroup(englishTexts, texts) as Translations;
  return Object.defineProperty(translations, "$meta", { value: { locale, lookup } satisfies Meta });
}

/** For tests, and for what is said before a language is loaded. */
export const english = createTranslations("en");

type Values = Readonly<Record<string, Value>>;
type Taps = Readonly<Record<string, (text: string) => unknown>>;

/**
 * Isolates each line of English that stands in for a right-to-left text, which would else move its full stop to the
 * front and a leading number to the end. A bare word needs none of that.
 */
function leftToRight(text: string): string {
  return text.replace(/.+/g, (line) => (/^\w+$/.test(line) ? line : `\u2066${line}\u2069`));
}

function isGroup(entry: Entry): entry is TextGroup {
  return typeof entry === "object" && !Array.isArray(entry) && !("plural" in entry);
}

function defineLazily(target: object, key: string, create: () => unknown) {
  Object.defineProperty(target, key, {
    enumerable: true,
    configurable: true,
    get() {
      const value = create();
      Object.defineProperty(target, key, { value });
      return value;
    },
  });
}

function createSpans(text: string, taps: Taps): unknown[] {
  const spans: unknown[] = [];
  const parts = text.split(/<(\w+)>(.*?)<\/\1>/);
  for (let i = 0; i < parts.length; i += 3) {
    const [plain, name, label] = parts.slice(i, i + 3);
    if (plain) spans.push(plain);
    if (name && label) spans.push(taps[name]?.(label));
  }
  return spans;
}
