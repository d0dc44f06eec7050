/*
 * Checks which language the app picks for a device's ordered list of tags.
 */
import { expect, test } from "vitest";
import { findDeviceLocale } from "./device_locale.ts";

// "gl-BR" finds no Galician, so its region leads to ptBr. "zh-Hant-HK" shares only the language
// with the two Chinese entries and gets the first, zhCn.
test.each([
  ["de-DE", "de"],
  ["en-US, de-DE", "en"],
  ["sr-Latn-RS, de-DE", "de"],
  ["ca-ES", "en"],
  ["pt-PT", "ptBr"],
  ["pt", "ptBr"],
  ["gl-BR", "ptBr"],
  ["zh-Hans-CN", "zhCn"],
  ["zh-Hant-TW", "zhTw"],
  ["zh-TW", "zhTw"],
  ["zh", "zhCn"],
  ["zh-Hant-HK", "zhCn"],
  ["es-419", "es"],
  ["fr-CA", "fr"],
  ["en-CN, fa", "en"],
  ["in-ID", "id"],
  ["C, en_US.UTF-8, fa-IR", "fa"],
  ["", "en"],
])("a device that prefers [%s] gets %s", (preferred, expected) => {
  expect(findDeviceLocale(preferred.split(", ").filter(Boolean))).toBe(expected);
});
