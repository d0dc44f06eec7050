/*
 * Drives app-based routing as a whole: real preferences and a real database on a development
 * device, with just the core's download and the app's lifecycle replaced. Each test gets a new
 * device in region "ir", while `start` can be called again on the same device to act out a
 * restart. Lists reach the preferences through subscriptions and a write queue, so the tests wait
 * for them with `vi.waitFor` instead of reading them at once.
 */
import { create } from "@bufbuild/protobuf";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { stub } from "../../../../testing/stub.ts";
import { dbProvider } from "../../../core/db/db_provider.ts";
import { PkgFlag } from "../../../core/db/tables.ts";
import { wipeDatabase } from "../../../core/db/wipe_database.ts";
import type { Region } from "../../../core/localization/region.ts";
import type { AppProxyMode } from "../../../core/model/app_proxy_mode.ts";
import type { Platform } from "../../../core/platform/platform.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import type { Preference } from "../../../core/preferences/preferences_notifier.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { appLifecycleProvider } from "../../../core/utils/device/app_lifecycle.ts";
import { FetchUrlError, FetchUrlResponseSchema } from "../../../korvanecore/generated/kcore/fetch_pb.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { appProxyDataSourceProvider } from "../data/app_proxy_dao.ts";
import { appBasedRoutingProvider } from "./app_based_routing.ts";
import { appListProvider } from "./app_list.ts";
import { autoSelectionIssueProvider, autoSelectionLoadingProvider } from "./auto_selection_state.ts";

const list = (text: string) =>
  create(FetchUrlResponseSchema, { statusCode: 200, body: new TextEncoder().encode(text) });
const status = (statusCode: number) => create(FetchUrlResponseSchema, { statusCode });

let device: DevelopmentDevice;
let app: ProviderContainer;
/**
 * The default answer has a pattern, a plain name, a carriage return and blank lines. Of the
 * installed apps it selects org.bank.app and org.mail, but not org.chat.
 */
const fetchUrl = vi.fn(async (_url: string) => list("org.bank.*\r\norg.mail\n\n"));
beforeEach(async () => {
  fetchUrl.mockClear();
  device = createDevice();
  device.installedApps.text = "org.bank.app Bank\norg.mail Mail\norg.chat Chat";
  await start();
  // The automatic selection isn't on yet, so this change of region ends nothing. It has to come
  // before `setEnabled`, which downloads no list for "other".
  await store(ConfigOptions.region, "ir");
});
afterEach(async () => {
  vi.useRealTimers();
  app.dispose();
  await device.close();
});

async function start() {
  const platform = device.connect();
  app = await startForTest(platform, [
    stub(korvaneCoreServiceProvider, () => ({ fetchUrl })),
    stub(appLifecycleProvider, () => platform.device.lifecycle()),
  ]);
  // The provider has a `disposeDelay` of 0, so it needs a listener to stay alive between the steps
  // of a test; its subscriptions publish the lists.
  app.listen(appBasedRoutingProvider, () => {});
  await app.read(appBasedRoutingProvider.future);
}

const routing = () => app.read(appBasedRoutingProvider.notifier);
const store = <T>(preference: Preference<T>, value: T) => app.read(preference.notifier).update(value);
/**
 * The stored region doubles as the mark that the automatic selection is on.
 */
const isAutoOn = () => app.read(Preferences.autoAppsSelectionRegion) !== null;
/**
 * Returning to the app makes `build` run again, which reads the installed apps anew and checks
 * whether an update is due.
 */
const leaveAndReturn = () => {
  for (const lifecycle of ["paused", "resumed"] as const) device.switches.turn({ lifecycle });
};

it("keeps the lists for the VPN up to date with the makers' list, the user's choices and the installed apps", async () => {
  const { excludeApps, includeApps } = Preferences;
  await routing().setEnabled(true);
  expect(fetchUrl.mock.calls[0]?.[0]).toMatch(/\/direct_ir$/);
  await vi.waitFor(() => expect(app.read(excludeApps).toSorted()).toEqual(["org.bank.app", "org.mail"]));

  // org.mail was selected automatically, so the tap turns it off; org.chat had no flags in the
  // other mode, so the tap turns it on.
  await app.read(appListProvider("exclude").notifier).updatePkg("org.mail");
  await app.read(appListProvider("include").notifier).updatePkg("org.chat");
  await vi.waitFor(() => expect(app.read(excludeApps)).toEqual(["org.bank.app"]));
  await vi.waitFor(() => expect(app.read(includeApps)).toEqual(["org.chat"]));

  // The new org.bank.token fits the stored pattern org.bank.* and gets in without another
  // download. The apps that are gone leave the published lists.
  device.installedApps.text = "org.bank.app Bank\norg.bank.token Token";
  leaveAndReturn();
  await vi.waitFor(() => expect(app.read(excludeApps).toSorted()).toEqual(["org.bank.app", "org.bank.token"]));
  await vi.waitFor(() => expect(app.read(includeApps)).toEqual([]));

  device.installedApps.text = ""; // a device that can't tell
  leaveAndReturn();
  await app.read(appBasedRoutingProvider.future);
  // With no installed apps known, the published list stands in for them, so both apps stay instead
  // of losing their route.
  expect(app.read(excludeApps)).toHaveLength(2);
  await routing().updateAutoSelection();
  const selected = await app.read(appProxyDataSourceProvider).getPkgsByFlag(PkgFlag.autoSelection, "exclude");
  expect(selected).toEqual(expect.arrayContaining(["org.bank.app", "org.bank.token"]));
  await app.read(appListProvider("exclude").notifier).clearAll();
  await vi.waitFor(() => expect(app.read(excludeApps)).toEqual([]));
});

// A 200 with nothing but white space means the same as a 404. The other answers may pass, so the
// last list stays in use.
it.each([
  ["notFound", status(404), false],
  ["notFound", list(" \n"), false],
  ["unreachable", status(403), true],
  ["unreachable", create(FetchUrlResponseSchema, { error: FetchUrlError.TIMEOUT }), true],
  ["failure", status(401), true],
])(
  "tells about a list that is %s, and drops the last one only when there is none any more",
  async (issue, answer, isKept) => {
    await routing().setEnabled(true);
    // Enabling has already stored a list from the default answer; this one replaces just the next
    // download.
    fetchUrl.mockResolvedValueOnce(answer);
    await routing().updateAutoSelection();
    expect(app.read(autoSelectionIssueProvider)).toBe(issue);
    expect(isAutoOn()).toBe(isKept);
    const flags = await app.read(appListProvider("exclude").future);
    expect([...flags.keys()].toSorted()).toEqual(isKept ? ["org.bank.app", "org.mail"] : []);
  },
);

// Three ways that must not download: enabling in "other", moving to a region with lists while the
// automatic selection is off, and enabling after the user has turned it off.
it("selects by itself only where there are lists, and until the user turns that off", async () => {
  await store(ConfigOptions.region, "other");
  await routing().setEnabled(true);
  await store(ConfigOptions.region, "ir");
  await routing().setAutoSelection(false);
  await routing().setEnabled(true);
  expect(fetchUrl).not.toHaveBeenCalled();
});

describe.each<[string, () => Promise<unknown>]>([
  ["a change of the region", () => store<Region>(ConfigOptions.region, "ru")],
  ["a change of the mode", () => routing().changeMode("include")],
  ["its switch", () => routing().setAutoSelection(false)],
  ["clearing all", () => app.read(appListProvider("exclude").notifier).clearAll()],
])("%s", (_, change) => {
  it("ends the automatic selection", async () => {
    await routing().setEnabled(true);
    await change();
    // The change of region is handled by a listener that `store` doesn't wait for, so the end of
    // the selection may come a little later.
    await vi.waitFor(() => expect(isAutoOn()).toBe(false));
    expect(await app.read(appListProvider("exclude").future)).toEqual(new Map());
  });

  it("drops a list that comes later", async () => {
    // The change happens while the download is still on its way, before the selection counts as
    // on. The switch and clearing all raise `#endings`; a new region or mode is noticed by
    // comparing it with the one from before the download. The change can be awaited in here
    // because the write queue isn't held during the download.
    fetchUrl.mockImplementationOnce(async () => {
      await change();
      return list("org.mail");
    });
    await routing().setEnabled(true);
    expect(await app.read(appListProvider("exclude").future)).toEqual(new Map());
    expect([isAutoOn(), app.read(autoSelectionLoadingProvider)]).toEqual([false, false]);
  });
});

it("gets the list anew when it is a day old or lost, also when the app was away at that time", async () => {
  // Just the date is faked: the real timers still serve `vi.waitFor`, and the daily interval never
  // comes due, so the updates seen here come from returning to the app.
  vi.useFakeTimers({ toFake: ["Date"] });
  await routing().setEnabled(true);
  const callsAfter = async (hours: number) => {
    vi.setSystemTime(Date.now() + hours * 3_600_000);
    leaveAndReturn();
    await app.read(appBasedRoutingProvider.future);
    return fetchUrl.mock.calls.length;
  };
  // Enabling made the first call. After 23 hours the list is still fresh, and one hour more makes
  // it exactly a day old, which is enough for the second.
  expect(await callsAfter(23)).toBe(1);
  expect(await callsAfter(1)).toBe(2);
  // Going back 48 hours puts the last update in the future. The distance counts in both
  // directions, so the list is due.
  expect(await callsAfter(-48)).toBe(3); // the clock was ahead
  // Goes past the notifier on purpose: the region stays stored, so the selection still counts as
  // on but has no apps. That alone calls for a download at an unchanged time, and once the apps
  // are back the next return makes no further call.
  await app.read(appProxyDataSourceProvider).clearAll("exclude"); // as a new database is
  expect(await callsAfter(0)).toBe(4);
  expect(await callsAfter(0)).toBe(4);
});

it.each<[string, (platform: Platform, path: string) => Promise<unknown>]>([
  ["lost", ({ files }, path) => files.remove(path)],
  ["wiped", wipeDatabase],
])(
  "fills a database that was %s from the lists that the VPN has, but none that the user has cleared",
  async (_, lose) => {
    const lists = () => [app.read(Preferences.includeApps), app.read(Preferences.excludeApps)];
    // The database is closed and the app disposed before the data goes. The preferences stay on
    // the device, and with them the published lists from which the new database is filled.
    const loseAndStart = async () => {
      const { path } = app.read(dbProvider);
      await app.read(dbProvider).close();
      app.dispose();
      await lose(device.connect(), path);
      await start();
    };
    const tap = (mode: AppProxyMode, pkgName: string) => app.read(appListProvider(mode).notifier).updatePkg(pkgName);
    await tap("include", "org.chat");
    await tap("exclude", "org.chat");
    await vi.waitFor(() => expect(lists()).toEqual([["org.chat"], ["org.chat"]]));
    await loseAndStart();
    await tap("include", "org.mail");
    // What is published comes from the database, so org.chat beside the new org.mail shows that it
    // was really restored there, not just left over in the preference.
    await vi.waitFor(() => expect(lists()).toEqual([["org.chat", "org.mail"], ["org.chat"]]));

    await routing().setEnabled(true);
    await vi.waitFor(() => expect(lists()[1]).toEqual(["org.bank.app", "org.chat", "org.mail"]));
    await loseAndStart();
    expect(lists()[1]).toEqual(["org.bank.app", "org.chat", "org.mail"]);
    // The published list doesn't tell who selected an app. The download after the loss takes over
    // org.bank.app and org.mail as automatic, so they go with the switch, while org.chat, which
    // isn't in the makers' list, stays as the user's.
    await routing().setAutoSelection(false);
    await vi.waitFor(() => expect(lists()[1]).toEqual(["org.chat"]));

    await app.read(appListProvider("exclude").notifier).clearAll();
    // Disposed without waiting for the empty list to be published: the next start may find an old
    // list beside a cleared database, and must not take that for a loss.
    app.dispose();
    await start();
    await vi.waitFor(() => expect(lists()).toEqual([["org.chat", "org.mail"], []]));
  },
);
