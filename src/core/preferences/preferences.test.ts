/*
 * Puts the preferences through whole launches of the app over one device that all tests share.
 * `start` plants raw values in the store and builds an app on it, so a second `start` shows what
 * survived the first. The tests then compare what the app reads, what its notifiers answer and
 * what `load` finds in the store. Clearing both areas after each test keeps its keys out of the
 * next.
 */
import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { afterAll, afterEach, expect, it } from "vitest";
import { createDevice } from "../../../host/device/create_device.ts";
import { startForTest } from "../../../testing/start_for_test.ts";
import { logRing } from "../logger/log_ring.ts";
import type { Platform } from "../platform/platform.ts";
import type { PreferenceValue } from "../platform/preference_store.ts";
import { requireValue } from "../state/async_value.ts";
import { Preferences } from "./preferences.ts";
import { migratePreferences } from "./preferences_migration.ts";
import { type AnyPreference, PreferencesNotifier } from "./preferences_notifier.ts";
import { sharedPreferencesProvider } from "./shared_preferences.ts";

const device = createDevice();
const platform = device.connect();
afterAll(() => device.close());
afterEach(async () => {
  for (const area of ["plain", "protected"] as const) {
    for (const key in await platform.preferences.load(area)) await platform.preferences.write(area, key, null);
  }
});

/** The app as it finds the store at its start. */
async function start(stored: Record<string, PreferenceValue> = {}, on: Platform = platform) {
  // Goes straight to the store, past validators and stored forms, so that a test can plant what
  // the app would refuse, such as the port -1.
  for (const [key, value] of Object.entries(stored)) await platform.preferences.write("plain", key, value);
  return startForTest(on);
}

it("keeps every kind of value from one start to the next, in its stored form", async () => {
  // Each row holds a preference, the value given to it and the form expected in the store. A whole
  // number in a pair gains a decimal, and a category of null is stored as text, since null would
  // remove the key.
  const values: [AnyPreference, unknown, unknown][] = [
    [Preferences.introCompleted, true, true],
    [Preferences.logBufferSize, 2500, 2500],
    [Preferences.portalEmail, "mina@example.com", "mina@example.com"],
    [Preferences.quickSettingsItems, ["lan", "mode"], "lan;mode"],
    [Preferences.includeApps, [], ""],
    [Preferences.profilesSort, { by: "name", mode: "ascending" }, "name:ascending"],
    [Preferences.perAppProxyMode, "include", "include"],
    [Preferences.autoAppsSelectionRegion, "ir", "ir"],
    [Preferences.autoAppsSelectionLastUpdate, new Date(2025, 0, 2, 15, 4, 5), "2025-01-02T15:04:05.000"],
    [Preferences.windowSize, [1024.5, 700], "1024.5,700.0"],
    [Preferences.logFilterCategory, null, ""],
  ];
  const first = await start();
  // One update at a time, so that the keys are stored in the order of the rows: the last check
  // compares by position.
  for (const [preference, value] of values) expect(await first.read(preference.notifier).update(value)).toBe(true);
  const next = await start();
  expect(values.map(([preference]) => next.read(preference))).toEqual(values.map(([, value]) => value));
  const stored = await platform.preferences.load("plain");
  expect(Object.values(stored)).toEqual(values.map(([, , form]) => form));
});

it("reads what is damaged or foreign as the default, and leaves it and all else alone", async () => {
  const cases: [AnyPreference, PreferenceValue, unknown][] = [
    [Preferences.introCompleted, "yes", false],
    [Preferences.logBufferSize, 0.5, 1000],
    [Preferences.profilesSort, "name", { by: "lastUpdate", mode: "descending" }],
    [Preferences.perAppProxyMode, "both", "exclude"],
    [Preferences.autoAppsSelectionLastUpdate, "yesterday", null],
    [Preferences.windowSize, "wide,high", [868, 668]],
    [Preferences.hapticFeedback, false, false],
  ];
  // Reads `app` only when called, so it can stand before the declaration. The first start serves
  // to look up the keys; the second meets the planted values.
  const key = (preference: AnyPreference) => app.read(preference.notifier).entry.key;
  let app = await start();
  const stored = Object.fromEntries(cases.map(([preference, value]) => [key(preference), value]));
  app = await start(stored);
  logRing.clear();
  expect(cases.map(([preference]) => app.read(preference))).toEqual(cases.map(([, , value]) => value));
  // Six warnings for seven rows: the last row holds a proper false, which differs from its default
  // of true and shows that good values still get through.
  expect(logRing.view("app", "WARNING", "error getting preference[")).toHaveLength(6);
  expect(await platform.preferences.load("plain")).toEqual(stored);
});

it("publishes nothing that is invalid or that the device refuses", async () => {
  const port = PreferencesNotifier.create("port", 80, { validator: (value) => value > 0 });
  let isFull = false;
  // Looks at `isFull` on every call, so the store can begin to refuse after the app has started on
  // it.
  const write: typeof platform.preferences.write = (...args) =>
    isFull ? Promise.reject(new Error("the disk is full")) : platform.preferences.write(...args);
  const app = await start({ port: -1 }, { ...platform, preferences: { ...platform.preferences, write } });
  // The stored -1 parses as a number but fails the validator, so the default stands in.
  expect(app.read(port)).toBe(80);
  const heard: number[] = [];
  app.listen(port, (_, next) => heard.push(next));
  const notifier = app.read(port.notifier);

  // The 0 fails the validator before the store is asked. The other two are both stored, yet the
  // listener hears 9090 alone: an update only invalidates the provider, and the rebuild finds the
  // latest value.
  expect(await Promise.all([notifier.update(0), notifier.update(8080), notifier.update(9090)])).toEqual([
    false,
    true,
    true,
  ]);
  isFull = true;
  expect([await notifier.update(7070), await notifier.reset()]).toEqual([false, false]);
  // A refused write or removal invalidates nothing, so neither 7070 nor the default of 80 is
  // published.
  expect([heard, app.read(port)]).toEqual([[9090], 9090]);
});

it("follows a default that depends on others until a value is stored", async () => {
  const host = PreferencesNotifier.create("host", "a.example");
  const link = PreferencesNotifier.create("link", "", { defaultValueFunction: (ref) => `https://${ref.watch(host)}` });
  const app = await start();
  expect(app.read(link)).toBe("https://a.example");
  await app.read(host.notifier).update("b.example");
  expect(app.read(link)).toBe("https://b.example");
  await app.read(link.notifier).update("https://own.example");
  // While a link is stored, its default function isn't consulted, so the host's return to
  // a.example changes nothing yet. The reset below then computes the default anew instead of
  // recalling b.example.
  await app.read(host.notifier).reset();
  expect(app.read(link)).toBe("https://own.example");
  await app.read(link.notifier).reset();
  expect(app.read(link)).toBe("https://a.example");
});

it("keeps secrets out of the plain part", async () => {
  const app = await start();
  await app.read(Preferences.portalToken.notifier).update("hunter2");
  expect((await start()).read(Preferences.portalToken)).toBe("hunter2");
  expect(await platform.preferences.load("plain")).toEqual({});
});

it.each([
  ["protected_preferences", ""],
  ["protected_preferences", "noise".repeat(20)],
  ["device.key", ""],
  ["device.key", "k".repeat(32)],
])("starts without its secrets when %s holds %j, and takes new ones", async (name, content) => {
  await platform.preferences.write("protected", "larkfell_portal_token", "hunter2");
  // The write above comes first, so that the token reads as its default because of the overwritten
  // file and not because it was never stored.
  writeFileSync(join(device.directory, name), content);
  logRing.clear();
  const app = await start({ intro_completed: true });
  expect([app.read(Preferences.introCompleted), app.read(Preferences.portalToken)]).toEqual([true, ""]);
  expect(logRing.view("app", "WARNING", "protected preferences")).toHaveLength(1);
  await app.read(Preferences.portalToken.notifier).update("hunter3");
  expect((await start()).read(Preferences.portalToken)).toBe("hunter3");
});

// With no version stored, counting starts at 0 and all five steps run. From 3, the steps at index
// 0 to 2 are skipped, and those at 3 and 4 store 4 and then 5. At 7 no step is left, so the number
// isn't lowered.
it.each([
  [undefined, 5],
  [3, 5],
  [7, 7],
])("brings preferences of version %s to %s", async (stored, version) => {
  const app = await start(stored === undefined ? {} : { preferences_version: stored });
  await migratePreferences(requireValue(app.read(sharedPreferencesProvider)));
  expect(await platform.preferences.load("plain")).toEqual({ preferences_version: version });
});
