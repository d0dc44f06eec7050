import { expect, test } from "vitest";
import { offsetOf, RegionDetector } from "./region_detector.ts";

test.for([
  ["Asia/Tehran", 210, "en-US", "IR"],
  ["Asia/Kabul", 270, "fa-IR", "IR"],
  ["Asia/Kabul", 270, "en-US", "AF"],
  ["Europe/Istanbul", 180, "en-US", "TR"],
  ["America/Sao_Paulo", -180, "en-US", "BR"],
  ["America/Bahia_Banderas", -360, "es-MX", "US"],
  ["Asia/Ho_Chi_Minh", 420, "vi-VN", "US"],
  ["Indochina Time", 420, "vi-VN", "US"],
  ["Russian Standard Time", 180, "en-US", "RU"],
  ["msk", 180, "en-US", "RU"],
  ["CST", 480, "en-US", "CN"],
  ["CST", -360, "en-US", "US"],
  ["GMT+03:00", 180, "tr_TR", "TR"],
  ["GMT+03:00", 180, "ru", "RU"],
  ["GMT+03:00", 180, "en_US.UTF-8", "US"],
  ["GMT+08:00", 480, "zh-Hans-CN", "CN"],
  ["Asia/Taipei", 480, "zh-Hant-TW", "US"],
  ["Europe/Berlin", 60, "de-DE", "US"],
] as const)("%s, %i minutes ahead, in %s: %s", ([timeZone, offset, locale, country]) => {
  expect(RegionDetector.detect({ timeZone, offset, locale })).toBe(country);
});

test("the offset is the time zone's, not the browser's", () => {
  expect([offsetOf("Asia/Tehran"), offsetOf("America/Bogota"), offsetOf("UTC")]).toEqual([210, -300, 0]);
});
