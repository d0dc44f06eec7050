import { afterEach, expect, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { stub } from "../../../../testing/stub.ts";
import { localePreferencesProvider } from "../../../core/localization/locale_preferences.ts";
import type { Platform } from "../../../core/platform/platform.ts";
import type { Override } from "../../../core/state/provider.ts";
import { FetchUrlError } from "../../../korvanecore/generated/kcore/fetch_pb.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { firstRunProvider } from "./first_run.ts";

const device = createDevice();
const ends: (() => void)[] = [];
afterEach(async () => {
  for (const end of ends.splice(0)) end();
  const { preferences } = device.connect();
  for (const key of Object.keys(await preferences.load("plain"))) await preferences.write("plain", key, null);
});

async function start(platform: Platform = device.connect(), overrides: readonly Override[] = []) {
  const app = await startForTest(platform, overrides);
  ends.push(() => app.dispose());
  const firstRun = app.read(firstRunProvider);
  await firstRun.guessed;
  const shown = () => `${app.read(ConfigOptions.region)} ${app.read(localePreferencesProvider)}`;
  return { app, firstRun, shown };
}

test.for([
  ["Asia/Tehran", "en-US", "ir fa"],
  ["America/Recife", "en-US", "br ptBr"],
  ["Europe/Berlin", "de-DE", "other de"],
] as const)("a device in %s that speaks %s starts with %s", async ([timeZone, locale, expected]) => {
  device.switches.turn({ timeZone, locales: [locale] });
  expect((await start()).shown()).toBe(expected);
});

test("the region follows the language until the user chooses one, and no later start guesses again", async () => {
  device.switches.turn({ timeZone: "Asia/Kabul", locales: ["en-US"] });
  const { app, firstRun, shown } = await start();
  await firstRun.followLanguage("fa");
  expect(shown()).toBe("af fa");
  await firstRun.followLanguage("tr");
  expect(shown()).toBe("tr fa");
  await firstRun.chooseRegion("cn");
  await firstRun.followLanguage("ru");
  await app.read(localePreferencesProvider.notifier).changeLocale("de");
  expect(shown()).toBe("cn de");
  expect(app.read(ConfigOptions.directDnsAddress)).toBe("udp://223.5.5.5");
  expect((await start()).shown()).toBe("cn de");
});

test("a device that doesn't tell its time zone is found by its address", async () => {
  const platform = device.connect();
  const timeZone = () => Promise.reject(new Error("none"));
  const body = new TextEncoder().encode('{"country_code":"ru"}');
  const core = { fetchUrl: async () => ({ error: FetchUrlError.NONE, statusCode: 200, body }) };
  const { shown } = await start({ ...platform, device: { ...platform.device, timeZone } }, [
    stub(korvaneCoreServiceProvider, () => core),
  ]);
  await expect.poll(() => shown()).toBe("ru ru");
});
