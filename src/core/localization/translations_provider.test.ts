/*
 * Runs the whole way from a stored locale to the loaded texts, with a new ProviderContainer for
 * each start. The tests share one device and its platform, so what one of them stores is still
 * there for the next; start therefore writes the stored locale anew each time.
 */
import { afterAll, expect, test, vi } from "vitest";
import { createDevice } from "../../../host/device/create_device.ts";
import { stub } from "../../../testing/stub.ts";
import { logRing } from "../logger/log_ring.ts";
import { platformProvider } from "../platform/platform_provider.ts";
import { sharedPreferencesProvider } from "../preferences/shared_preferences.ts";
import { ProviderContainer } from "../state/container.ts";
import { appLocales } from "./app_locale.ts";
import { localePreferencesProvider } from "./locale_preferences.ts";
import { toolkitTextsProvider } from "./toolkit_texts.ts";
import { translationsProvider } from "./translations_provider.ts";

const device = createDevice();
const platform = device.connect();
afterAll(() => device.close());

async function start(storedLocale: string | null) {
  // Comes before the container exists, so that the preferences it loads already hold this locale.
  await platform.preferences.write("plain", "locale", storedLocale);
  const container = new ProviderContainer({
    overrides: [stub(platformProvider, () => platform)],
  });
  // LocalePreferences calls requireValue on the preferences, so they are awaited before a test
  // reads the language.
  await container.read(sharedPreferencesProvider.future);
  return container;
}

// "pt_BR" is no key of appLocales, where the entry is ptBr, so it is logged once and gives "en".
test.each([
  ["ptBr", "ptBr", 0],
  ["zh", "zhCn", 0],
  ["pt_BR", "en", 1],
  [null, "fa", 0],
])("with %s stored the app speaks %s", async (stored, expected, errors) => {
  // "ckb-IR" finds nothing: no entry has that language, and the tag "fa" names no region that
  // could match IR. The second tag then gives fa by its language.
  device.switches.turn({ locales: ["ckb-IR", "fa-IR"] });
  // Drops what earlier rows logged, which would else be counted here.
  logRing.clear();
  const app = await start(stored);
  const t = await app.read(translationsProvider.future);
  expect(t.$meta.locale).toBe(expected);
  expect(logRing.view(null, "SEVERE", `error setting locale: [${stored}]`)).toHaveLength(errors);
});

test("a change of language shows at once and is kept; the last of two quick ones holds", async () => {
  const app = await start("en");
  await app.read(translationsProvider.future);
  const notifier = app.read(localePreferencesProvider.notifier);
  // Each call runs to its first await at once, so the state has gone to "fa" and then "tk" before
  // Promise.all returns; the next line can read it without waiting.
  const changes = Promise.all([notifier.changeLocale("fa"), notifier.changeLocale("tk")]);
  expect(app.read(localePreferencesProvider)).toBe("tk");
  expect((await app.read(translationsProvider.future)).$meta.locale).toBe("tk");
  await changes;
  expect(await platform.preferences.load("plain")).toMatchObject({ locale: "tk" });
});

test("texts that can't be loaded leave the last ones in place", async () => {
  const app = await start("de");
  const german = await app.read(translationsProvider.future);
  vi.spyOn(appLocales.fr, "loadTexts").mockRejectedValueOnce(new Error("the file is gone"));
  // This succeeds, as it only sets and stores the key; the failed load shows in
  // translationsProvider.
  await app.read(localePreferencesProvider.notifier).changeLocale("fr");
  await expect(app.read(translationsProvider.future)).rejects.toThrow("the file is gone");
  // Compared by identity: the German object itself is still held after the rejected load.
  expect(app.read(translationsProvider).value).toBe(german);
});

test.each([
  ["fa", "بستن"],
  ["ptBr", "Fechar"],
  ["zhTw", "關閉"],
  ["tk", undefined],
] as const)("Material UI's own texts follow the language, or stay English: %s", async (locale, close) => {
  // No name in Material UI's texts starts with "tk", so the provider gives an empty object and the
  // optional chain ends in undefined.
  const texts = await (await start(locale)).read(toolkitTextsProvider.future);
  expect(texts.components?.MuiAlert?.defaultProps?.closeText).toBe(close);
});
