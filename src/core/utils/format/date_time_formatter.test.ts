import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { createTranslations, english } from "../../localization/translations.ts";
import { DateTimeFormatter } from "./date_time_formatter.ts";

beforeEach(() => {
  vi.stubEnv("TZ", "Asia/Tehran");
});
afterEach(() => {
  vi.unstubAllEnvs();
});

test("a date is shown as its language writes it, with 24 hours and local time", () => {
  const date = new Date("2025-01-02T12:35:00Z");
  expect(DateTimeFormatter.format(date, english)).toBe("Jan 2, 2025 16:05");
  expect(DateTimeFormatter.format(date, createTranslations("fa"))).toContain("۱۶:۰۵");
  expect(DateTimeFormatter.format(new Date(Number.POSITIVE_INFINITY), english)).toBe("");
});
