/*
 * Holds a table of the app's languages and builds the texts of one of them on request.
 * buildTranslations looks up the entry, awaits its loader and hands the texts, together with the
 * reading direction, to createTranslations. The table's keys are the AppLocale values and differ
 * from the tags where a region is named: ptBr has the tag "pt-BR". The order of the entries counts
 * too: a device that asks for plain "zh" gets zhCn because it stands before zhTw.
 */
import { createTranslations, type TextGroup, type Translations } from "./translations.ts";

interface Locale {
  /**
   * Device matching compares the language and region of this tag, not flagCountryCode, so only
   * "pt-BR", "zh-CN" and "zh-TW" can be found by country. Without its hyphen it is also the prefix
   * by which Material UI's texts are found.
   */
  readonly languageTag: string;
  /** What its speakers call the language. */
  readonly localeName: string;
  /** Empty for a language that no single country stands for. */
  readonly flagCountryCode: string;
  /**
   * A function rather than a promise, so that building the table starts no import. English
   * resolves to an empty group, since createTranslations takes the English text for each key that
   * is absent.
   */
  readonly loadTexts: () => Promise<{ readonly default: TextGroup }>;
}

/** The languages that the app speaks; where several suit the device equally well, the first is taken. */
export const appLocales = {
  en: locale("en", "English", "US", async () => ({ default: {} })),
  am: locale("am", "አማርኛ", "ET", () => import("../../gen/translations/translations_am.ts")),
  ar: locale("ar", "العربية", "", () => import("../../gen/translations/translations_ar.ts")),
  az: locale("az", "Azərbaycanca", "AZ", () => import("../../gen/translations/translations_az.ts")),
  be: locale("be", "Беларуская", "BY", () => import("../../gen/translations/translations_be.ts")),
  bn: locale("bn", "বাংলা", "BD", () => import("../../gen/translations/translations_bn.ts")),
  de: locale("de", "Deutsch", "DE", () => import("../../gen/translations/translations_de.ts")),
  es: locale("es", "Español", "ES", () => import("../../gen/translations/translations_es.ts")),
  fa: locale("fa", "فارسی", "IR", () => import("../../gen/translations/translations_fa.ts")),
  fr: locale("fr", "Français", "FR", () => import("../../gen/translations/translations_fr.ts")),
  hi: locale("hi", "हिन्दी", "IN", () => import("../../gen/translations/translations_hi.ts")),
  hy: locale("hy", "Հայերեն", "AM", () => import("../../gen/translations/translations_hy.ts")),
  id: locale("id", "Bahasa Indonesia", "ID", () => import("../../gen/translations/translations_id.ts")),
  it: locale("it", "Italiano", "IT", () => import("../../gen/translations/translations_it.ts")),
  kk: locale("kk", "Қазақша", "KZ", () => import("../../gen/translations/translations_kk.ts")),
  ko: locale("ko", "한국어", "KR", () => import("../../gen/translations/translations_ko.ts")),
  ky: locale("ky", "Кыргызча", "KG", () => import("../../gen/translations/translations_ky.ts")),
  my: locale("my", "မြန်မာ", "MM", () => import("../../gen/translations/translations_my.ts")),
  nl: locale("nl", "Nederlands", "NL", () => import("../../gen/translations/translations_nl.ts")),
  ps: locale("ps", "پښتو", "AF", () => import("../../gen/translations/translations_ps.ts")),
  ru: locale("ru", "Русский", "RU", () => import("../../gen/translations/translations_ru.ts")),
  tg: locale("tg", "Тоҷикӣ", "TJ", () => import("../../gen/translations/translations_tg.ts")),
  th: locale("th", "ไทย", "TH", () => import("../../gen/translations/translations_th.ts")),
  tk: locale("tk", "Türkmençe", "TM", () => import("../../gen/translations/translations_tk.ts")),
  tr: locale("tr", "Türkçe", "TR", () => import("../../gen/translations/translations_tr.ts")),
  uk: locale("uk", "Українська", "UA", () => import("../../gen/translations/translations_uk.ts")),
  ur: locale("ur", "اردو", "PK", () => import("../../gen/translations/translations_ur.ts")),
  uz: locale("uz", "Oʻzbekcha", "UZ", () => import("../../gen/translations/translations_uz.ts")),
  ptBr: locale("pt-BR", "Português (Brasil)", "BR", () => import("../../gen/translations/translations_pt_BR.ts")),
  zhCn: locale("zh-CN", "简体中文", "CN", () => import("../../gen/translations/translations_zh_CN.ts")),
  zhTw: locale("zh-TW", "繁體中文", "TW", () => import("../../gen/translations/translations_zh_TW.ts")),
};

/**
 * Holds the exact keys because the table has no type annotation; with Record<string, Locale> on it
 * this would widen to string, and a misspelt key would compile.
 */
export type AppLocale = keyof typeof appLocales;

/**
 * A new right-to-left language has to be added to this list as well, else it counts as "ltr" and
 * the English that fills its gaps gets no direction marks.
 */
export const directionOf = (locale: AppLocale): "ltr" | "rtl" =>
  ["ar", "fa", "ps", "ur"].includes(locale) ? "rtl" : "ltr";

/** The texts of a language, which are loaded when it is first asked for. */
export async function buildTranslations(locale: AppLocale): Promise<Translations> {
  // Nothing is caught here, so a file that fails to load rejects the promise that the caller
  // holds.
  const { default: texts } = await appLocales[locale].loadTexts();
  return createTranslations(locale, texts, directionOf(locale) === "rtl");
}

/**
 * The table above calls this while the module is still being evaluated, which works because
 * function declarations are hoisted; a const arrow function in this place would throw a
 * ReferenceError.
 */
function locale(
  languageTag: string,
  localeName: string,
  flagCountryCode: string,
  loadTexts: Locale["loadTexts"],
): Locale {
  return { languageTag, localeName, flagCountryCode, loadTexts };
}
