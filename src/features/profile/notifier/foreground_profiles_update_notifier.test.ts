/*
 * Runs the update loop against a small HTTP server on this machine and compares the paths it was
 * asked for. The setup creates a fresh device and app with three subscriptions and one local
 * profile, then starts the loop by completing the intro. Tests move a faked clock and wait until
 * the time of the last check changes, which marks the end of a cycle. The server's `answer` and
 * `body` are shared by the tests and reset before each, so a test changes them to stage a fault.
 */
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { create } from "@bufbuild/protobuf";
import { firstValueFrom } from "rxjs";
import { afterAll, afterEach, beforeEach, expect, test, vi } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import type { Platform } from "../../../core/platform/platform.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { overlaysProvider } from "../../../core/router/overlays.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { failure, valueOrThrow } from "../../../core/utils/result.ts";
import { FetchUrlError, FetchUrlResponseSchema } from "../../../korvanecore/generated/kcore/fetch_pb.ts";
import type { KorvaneCoreService } from "../../../korvanecore/korvane_core_service.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { type ProfileRepository, profileRepositoryProvider } from "../data/profile_repository.ts";
import { ProfilesUpdatePreferences } from "../data/profiles_update_preferences.ts";
import { findInactiveProfiles } from "../model/inactive_profile.ts";
import { ProfileUnexpectedFailure } from "../model/profile_failure.ts";
import { foregroundProfilesUpdateNotifierProvider } from "./foreground_profiles_update_notifier.ts";
import { profilesUpdateRunProvider } from "./profiles_update_run_notifier.ts";
import { startProfilesUpdate } from "./start_profiles_update.ts";
import { updateProfileNotifierProvider } from "./update_profile_notifier.ts";

const hour = 3_600_000;
const subscription = "vless://id@a.example:443#A";

/** What was downloaded since the last look. */
let downloads: string[] = [];
let answer: (path: string) => Promise<number> | number;
let body: string;
const server = createServer(async ({ url = "" }, response) => {
  // Noted before the answer is awaited, so a test can see a download that is still held back.
  downloads.push(url);
  // "/a" and "/b" ask for an update every 24 hours. With "0", "/never" is left out of the
  // automatic cycles and is downloaded only when a run is forced.
  response.writeHead(await answer(url), { "profile-update-interval": url === "/never" ? "0" : "24" });
  response.end(body);
}).listen(0, "127.0.0.1");

let device: DevelopmentDevice;
let platform: Platform;
let app: ProviderContainer;
let core: KorvaneCoreService;
let profiles: ProfileRepository;
beforeEach(async () => {
  device = createDevice();
  platform = device.connect();
  app = await startForTest(platform);
  core = app.read(korvaneCoreServiceProvider);
  await core.setup();
  profiles = await app.read(profileRepositoryProvider.future);
  app.listen(foregroundProfilesUpdateNotifierProvider, () => {});
  // Only intervals and the date are faked. `setTimeout` stays real, because the server, the
  // polling and the short pauses in these tests need real time to pass.
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval", "Date"], now: new Date("2026-01-01T12:00") });
  answer = () => 200;
  body = subscription;
  const { port } = server.address() as AddressInfo;
  for (const path of ["a", "b", "never"]) valueOrThrow(await profiles.upsertRemote(`http://127.0.0.1:${port}/${path}`));
  await profiles.addLocal("vless://id@a.example:443#File");
  // Makes the first cycle too soon. Without it a missing last check would count as long overdue,
  // and a look would begin as soon as the intro is done.
  await app.read(ProfilesUpdatePreferences.lastCheck.notifier).update(new Date());
  downloads = [];
  // Comes last because it starts the loop, which should find the profiles, the last check and an
  // empty list of downloads in place.
  await app.read(Preferences.introCompleted.notifier).update(true);
});
afterEach(async () => {
  vi.useRealTimers();
  app.dispose();
  await device.close();
});
afterAll(() => void server.close());

/** Lets time pass; gives what was downloaded in the cycle that was due by then. */
async function after(time: number): Promise<string> {
  const lastCheck = () => app.read(ProfilesUpdatePreferences.lastCheck);
  const before = lastCheck();
  // The clock jumps in one go, and the next pause is set up only once a cycle has ended. So even a
  // jump of 23.8 hours holds one look, and that look judges what is due by the time after the
  // jump.
  vi.advanceTimersByTime(time);
  const isOver = () => {
    vi.advanceTimersByTime(100); // downloads wait before they try again
    expect(lastCheck()).not.toBe(before);
  };
  // A cycle that is too soon leaves the last check alone, so `time` has to reach one that is due;
  // otherwise this gives up after ten seconds.
  await vi.waitFor(isOver, { interval: 5, timeout: 10_000 });
  return downloads.splice(0).join(" ");
}
const worker = () => app.read(foregroundProfilesUpdateNotifierProvider.notifier);

test("subscriptions are updated when they are due, until they have failed for three days", async () => {
  // A look takes place, but at 23.8 hours neither subscription has reached its 24.
  expect(await after(23.8 * hour)).toBe("");
  vi.advanceTimersByTime(hour / 6);
  // A restart of the app doesn't put off the next look.
  for (const isReady of [false, true]) await app.read(Preferences.introCompleted.notifier).update(isReady);
  // Lets the restarted loop find that it is too soon and set its timer before the clock moves
  // again. Ten of the fifteen minutes have passed, so five remain, which is the hour / 12 below.
  await new Promise((resolve) => setTimeout(resolve));
  expect(await after(hour / 12)).toBe("/a /b");
  answer = (path) => (path === "/a" ? 404 : 200);
  expect(await after(24 * hour)).toBe("/a /b");
  expect(await after(hour)).toBe("/a");
  // "/a" has failed since it was due. This try comes 71 hours after that and still takes place;
  // the one an hour later reaches 72 hours and is skipped.
  expect(await after(70 * hour)).toBe("/a /b");
  expect(await after(hour)).toBe("");

  // Once the user has updated them, they are as good as any, also one that failed before it was due.
  answer = () => 404;
  // Forced, so it also tries "/b", which is not due yet and is therefore recorded as failing from
  // now on.
  await worker().trigger();
  // A failure is dropped only if the last update is later than its date, so the two must not fall
  // on the same moment.
  vi.advanceTimersByTime(1000);
  answer = () => 200;
  for (const { id } of valueOrThrow(await firstValueFrom(profiles.watchAll()))) {
    await app.read(updateProfileNotifierProvider(id).notifier).updateProfile({ isBulk: true });
  }
  downloads = [];
  // Had the old failures been kept, they would be more than three days old by now and both would
  // be skipped.
  expect(await after(120 * hour)).toBe("/a /b");
});

test("two quick taps show one update, which goes on when it is closed, without what is deleted meanwhile", async () => {
  const run = () => app.read(profilesUpdateRunProvider);
  const { all } = app.read(overlaysProvider);
  const screen = all.subscribe();
  let goOn = () => {};
  const held = new Promise<void>((resolve) => {
    goOn = resolve;
  });
  // Holds the first download open, so that the second tap, the closing and the deletion all happen
  // during the run.
  answer = async () => {
    await held;
    return 200;
  };
  const shown = startProfilesUpdate(app);
  await startProfilesUpdate(app);
  await vi.waitFor(() => expect([all.value.length, downloads]).toEqual([1, ["/a"]]), 10_000);
  expect(run()?.expanded).toBe(true);
  all.value[0]?.close();
  await shown;
  // The second item is "b", which still waits for its turn while "a" is held.
  await profiles.deleteById(run()?.items?.[1]?.profile.id ?? "");
  goOn();
  await vi.waitFor(() => expect(run()?.finished).toBe(true), 10_000);
  const steps = run()?.items?.map(({ profile, step }) => `${profile.name} ${step}`);
  // "never" is part of a run that the user starts, and the deleted "b" is gone from the list
  // instead of being shown as failed.
  expect([run()?.expanded, steps]).toEqual([false, ["a updated", "never updated"]]);
  screen.unsubscribe();
});

test("a manual run follows the cycle that is under way, and counts what the user updates meanwhile", async () => {
  const all = valueOrThrow(await firstValueFrom(profiles.watchAll()));
  const b = all.find(({ name }) => name === "b")?.id ?? "";
  const run = () => app.read(profilesUpdateRunProvider);
  let runs: Promise<unknown> | undefined;
  answer = async (path) => {
    // Starts in the middle of the automatic cycle's first download. The second call returns at
    // once, since a run has already begun.
    if (downloads.length === 1) runs = Promise.all([worker().trigger(), worker().trigger()]);
    // The manual run has begun but is queued behind the cycle, so it has no plan yet.
    if (downloads.length === 2) expect(run()).toMatchObject({ items: null, finished: false });
    // The third download is the manual run's "/a". Meanwhile the user updates "b" on their own.
    if (downloads.length === 3) void app.read(updateProfileNotifierProvider(b).notifier).updateProfile();
    if (downloads.length < 3 || path !== "/b") return 200;
    // Answers the user's download only once the run has reached "b" too, so both wait for the same
    // one and the run takes over its failure.
    await vi.waitFor(() => expect(run()?.items?.find(({ step }) => step === "updating")?.profile.id).toBe(b), 10_000);
    return 404;
  };
  vi.advanceTimersByTime(24 * hour);
  await vi.waitFor(() => expect(runs).toBeDefined(), 10_000);
  await runs;
  expect(downloads.slice(0, 2)).toEqual(["/a", "/b"]);
  // "/b" occurs once here, although both the run and the user asked for it.
  expect(downloads.slice(2).sort()).toEqual(["/a", "/b", "/never"]);
  expect(run()).toMatchObject({ finished: true, localCount: 1 });
  const steps = run()?.items?.map(({ profile, step }) => `${profile.name} ${step}`);
  expect(steps?.sort()).toEqual(["a updated", "b failed", "never updated"]);
});

test("neither an unreadable list nor a wrong clock ends the updates", async () => {
  // The failed cycle still records its check, which is why `after` returns, and the loop carries
  // on an hour later.
  vi.spyOn(profiles, "getAll").mockResolvedValueOnce(failure(new ProfileUnexpectedFailure("no disk")));
  expect(await after(24 * hour)).toBe("");
  expect(await after(hour)).toBe("/a /b");
  // Now the last check and the last updates lie 375 days ahead. Waiting for the clock to catch up
  // would stop the updates for that long.
  vi.setSystemTime(Date.now() - 9000 * hour);
  expect(await after(hour)).toBe("/a /b");
});

/**
 * Makes the core answer properly, but with an error in the response, unlike a call that rejects.
 */
const fetched = (error: FetchUrlError) =>
  vi.spyOn(core, "fetchUrl").mockResolvedValue(create(FetchUrlResponseSchema, { error }));

test.each<[cause: string, begin: () => unknown, isOffered?: boolean]>([
  ["there is no internet", () => fetched(FetchUrlError.UNREACHABLE)],
  ["the core is gone", () => vi.spyOn(core, "fetchUrl").mockRejectedValue(new Error("no core"))],
  ["the core refuses the settings", () => device.scenarios.turn("settings-refused")],
  ["the disk is full", () => vi.spyOn(platform.files, "write").mockRejectedValue(new Error("no space left"))],
  [
    "there is no internet after one fault of the servers",
    async () => {
      answer = () => 500;
      await after(24 * hour);
      // The outage adds no failure of its own but keeps the earlier one and moves it to the
      // network, so the subscriptions are offered without being blamed.
      fetched(FetchUrlError.UNREACHABLE);
      await after(hour);
    },
    true,
  ],
  ["the way to the servers is blocked", () => fetched(FetchUrlError.RESET), true],
  ["a Wi-Fi wants a login", () => (body = "<html>"), true],
  ["the server that its content links to is cut off", () => (body = "http://127.0.0.1:1/inner")],
  ["a Wi-Fi says that it wants a login", () => (answer = () => 511), true],
])("updates go on after days in which %s, and no subscription is ticked for deletion", async (_, begin, isOffered) => {
  await begin();
  // One look is enough to count as failing for days: the date is when the update was due, at 24
  // hours, so at 100 hours it lies 76 hours back.
  await after(100 * hour);
  const all = valueOrThrow(await firstValueFrom(profiles.watchAll()));
  const { failingSince, failingOnNetwork } = ProfilesUpdatePreferences;
  const inactive = findInactiveProfiles(all, app.read(failingSince), app.read(failingOnNetwork));
  // Two entries stand for "a" and "b". They are listed but marked as a network problem, which is
  // what keeps them from being ticked.
  expect(inactive.map(({ isNetworkProblem }) => isNetworkProblem)).toEqual(isOffered ? [true, true] : []);
  vi.restoreAllMocks();
  device.scenarios.turn("settings-refused", false);
  body = subscription;
  answer = () => 200;
  downloads = [];
  // Failures blamed on the network don't lead to giving up, so both are tried again even after
  // more than three days.
  expect(await after(hour)).toBe("/a /b");
});
