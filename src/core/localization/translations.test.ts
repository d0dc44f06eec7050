/*
 * Compares each language's texts with the English ones, then tries out the translations that are
 * built from them. The comparison flattens a tree of texts into dotted keys and reduces each entry
 * to what a caller must pass, so that wording and word order play no part. The later tests cover
 * the fallback to English, direction marks, rich texts and the lookup by key.
 */
import { expect, test } from "vitest";
import englishTexts from "../../gen/translations/translations_en.ts";
import { type AppLocale, appLocales, buildTranslations } from "./app_locale.ts";
import { createTranslations, english } from "./translations.ts";

type Entry = string | Readonly<Record<string, string>>;

/** Dotted keys and what they hold; a plural counts as one. */
function entriesOf(node: object, path = ""): [key: string, entry: Entry][] {
  // A list is an object without "plural", so its items get keys such as
  // "errors.download.dns.tips.2", the form that lookup takes. In built translations the functions
  // end up as leaves, and $meta stays out because it isn't enumerable.
  return Object.entries(node).flatMap(([name, entry]) =>
    typeof entry !== "object" || "plural" in entry ? [[path + name, entry]] : entriesOf(entry, `${path}${name}.`),
  );
}

const englishEntries = new Map(entriesOf(englishTexts));

/** What a caller passes: the names of values and of tags, and which one is counted. */
function parametersOf(entry: Entry = "") {
  // The values of a plural include the name under "plural" itself; it has no braces and so adds
  // nothing to the names.
  const forms = typeof entry === "string" ? [entry] : Object.values(entry);
  const names = forms.flatMap((text) => text.match(/\{\w+\}|<\w+>(?=.+<\/)/g) ?? []);
  // Made unique and sorted, because languages may repeat or order the values differently, and
  // several plural forms can hold the same one.
  return { names: [...new Set(names)].sort(), count: typeof entry === "string" ? undefined : entry.plural };
}

/** Texts that most languages still have of screens that changed. */
const withoutEnglish = [
  "pages.profiles.share.scanHint",
  "pages.profiles.share.link",
  "pages.profiles.share.config",
  "pages.profiles.share.configHint",
  "pages.profiles.share.shareFile",
  "pages.profiles.share.saveFile",
  "dialogs.crashReport.send",
];

test.each(Object.keys(appLocales) as AppLocale[])("the texts of %s fit the English ones", async (locale) => {
  const { default: texts } = await appLocales[locale].loadTexts();
  const entries = entriesOf(texts).filter(([key]) => !withoutEnglish.includes(key));
  // The key stays beside its parameters so that a failure names the text.
  const parameters = entries.map(([key, entry]) => [key, parametersOf(entry)]);
  expect(parameters).toEqual(entries.map(([key]) => [key, parametersOf(englishEntries.get(key))]));
  // An unknown key without parameters would pass the comparison above, so it has to be looked for
  // separately.
  expect(entries.filter(([key, entry]) => !englishEntries.has(key) || entry === "")).toEqual([]);
  // A link to an unknown key would put the word "undefined" into the text, as fill turns the
  // result of lookup into a string.
  const links = [...JSON.stringify(texts).matchAll(/\{@([^}]*)\}/g)].map((match) => match[1] as string);
  expect(links.filter((key) => !englishEntries.has(key))).toEqual([]);

  const t = await buildTranslations(locale);
  // Reading the tree runs each getter once, and the getter then replaces itself with its value.
  // That is why even functions can be compared by identity with what lookup returns.
  const read = new Map(entriesOf(t));
  expect([...englishEntries.keys()].filter((key) => !read.has(key))).toEqual([]);
  expect([...read].filter(([key, value]) => t.$meta.lookup(key) !== value)).toEqual([]);
  // Texts with braces or tags are filled in or become functions, so only the others can equal the
  // file word for word.
  const plain = entries.filter(([, entry]) => typeof entry === "string" && !/[{<]/.test(entry));
  expect(plain.filter(([key, text]) => read.get(key) !== text)).toEqual([]);
});

test("a text takes its values, its plural and its links from its own language", async () => {
  const uk = await buildTranslations("uk");
  expect(uk.components.subscriptionInfo.remainingDuration({ days: 21 })).toBe("Залишився 21 день");
  expect(uk.intro.termsAndPolicyCaution({ tap: (text) => ({ text }) })).toContainEqual({
    text: uk.pages.about.termsAndConditions,
  });
  // Not translated: counted as in English.
  expect(uk.pages.configEditor.imported({ count: 21 })).toBe("21 proxies added");
});

test("English that stands in for a right-to-left text keeps its own direction, line by line", () => {
  // Only "cancel" is given in Arabic, so the rest is English. "OK" is a bare word and gets no
  // marks, while the two lines of filesPartial are isolated one by one.
  const { common, pages } = createTranslations("ar", { common: { cancel: "إلغاء." } }, true);
  expect([common.cancel, common.ok]).toEqual(["إلغاء.", "OK"]);
  expect(pages.configEditor.manual.empty).toBe("\u2066Add at least one proxy first.\u2069");
  expect(pages.configEditor.imported({ count: 2 })).toBe("\u20662 proxies added\u2069");
  expect(pages.profiles.msg.add.filesPartial({ added: 1, failed: 2, names: "a" })).toBe(
    "\u20661 added\u2069\n\u20662 failed: a\u2069",
  );
});

test("a rich text is a list of plain texts and of what the caller makes of the rest", () => {
  // The callbacks return lists, which sets their results apart from the plain strings around them.
  const spans = english.intro.info({ tap_source: (text) => [text], tap_license: (text) => [text] });
  expect(spans).toEqual(["Made with ❤️ by Korvane. ", ["Open source"], " and ", ["License"]]);
});

test("only whole keys are found", () => {
  const { lookup } = english.$meta;
  expect(lookup("common.ok")).toBe("OK");
  expect(lookup("errors.download.dns.tips.2")).toBe(english.errors.download.dns.tips[2]);
  // Each step of a key must be an enumerable property of an object, so a group, a wrong case, a
  // trailing blank and a step into a string all find nothing.
  const unknown = ["common", "Common.ok", "common.ok ", "common.ok.0", "errors.download.dns.tips.3", "$meta.locale"];
  for (const key of [...unknown, "errors.download.dns.tips.length", "constructor", ""]) {
    expect(lookup(key), key).toBeUndefined();
  }
});
