/*
 * Drives the core service through starts, reloads and stops against a device made for the tests,
 * and records the name of each status it emits. The device, its platform and the stored profile
 * are shared by the whole file, while `load` gives every test a new container and service. Faults
 * come from scenarios, which are turned on and off around a call, or from spies on the shared
 * platform, which have to be restored after each test. The tests about slow stops and crashes also
 * fake the clock and advance it by hand.
 */
import { Code } from "@connectrpc/connect";
import { NEVER, Subject, throwError } from "rxjs";
import { afterAll, afterEach, beforeEach, expect, test, vi } from "vitest";
import type { ScenarioName } from "../../host/core/scenarios.ts";
import { createDevice } from "../../host/device/create_device.ts";
import type { UntypedChannels } from "../../testing/channels_for_test.ts";
import { stub } from "../../testing/stub.ts";
import { platformProvider } from "../core/platform/platform_provider.ts";
import { ProviderContainer } from "../core/state/container.ts";
import { failure, success } from "../core/utils/result.ts";
import { coreRestartSignalProvider } from "./core_restart_signal.ts";
import type { KorvaneCoreService } from "./korvane_core_service.ts";
import { korvaneCoreServiceProvider } from "./korvane_core_service_provider.ts";

const device = createDevice();
device.scenarios.speed = 100;
const platform = device.connect();
const { workingDir } = await platform.files.directories();
const profile = [`${workingDir}/home.json`, "Home", true] as const;
const outbounds = [{ type: "trojan", tag: "Home § 1", server: "192.0.2.1", server_port: 443 }];
await platform.files.write(profile[0], new TextEncoder().encode(JSON.stringify({ outbounds })));

let container: ProviderContainer;
let core: KorvaneCoreService;
let statuses: string[];

/** A page that has just been loaded. */
async function load() {
  // Only the page's side is made anew: `platform` stays the same, so a tunnel that runs before
  // this call still runs after it. The subscription comes before `setup`, so that `statuses` also
  // holds what the setup causes.
  container = new ProviderContainer({ overrides: [stub(platformProvider, () => platform)] });
  core = container.read(korvaneCoreServiceProvider);
  statuses = [];
  core.watchStatus().subscribe(({ name }) => statuses.push(name));
  await core.setup();
}
beforeEach(load);
afterEach(async () => {
  // Timers and spies are put back first, so that the stop below runs on the real clock and reaches
  // the host undelayed. The stop is needed because the device outlives the container.
  vi.useRealTimers();
  vi.restoreAllMocks();
  await core.stop();
  container.dispose();
});
afterAll(() => device.close());

test("a run shows each of its states once", async () => {
  expect(await core.start(...profile)).toEqual(success());
  await expect.poll(() => statuses.at(-1)).toBe("CoreStarted");
  expect(await core.reload(...profile)).toEqual(success());
  await expect.poll(() => statuses.at(-1)).toBe("CoreStarted");
  expect(await core.stop()).toEqual(success());
  expect(statuses).toEqual([
    "CoreStopped",
    "CoreStarting",
    "CoreWaiting",
    "CoreStarted",
    "CoreHotReloading",
    "CoreWaiting",
    "CoreStarted",
    "CoreStopping",
    "CoreStopped",
  ]);
  // The setup and the start each raise the signal once; a hot reload that succeeds keeps the run
  // and raises none.
  expect(container.read(coreRestartSignalProvider)).toBe(2);
});

test("a page that is loaded while the tunnel runs finds it running", async () => {
  await core.start(...profile);
  // The container goes without a stop, so the tunnel keeps running. `load` also empties
  // `statuses`, so the check below covers the new page only.
  container.dispose();
  await load();
  await expect.poll(() => statuses.at(-1)).toBe("CoreStarted");
  expect(statuses).not.toContain("CoreStopped");
});

const unexpected = (error: string) => `ConnectionFailure.unexpected(error: ${error}, stackTrace: null)`;

test.each<[ScenarioName, string]>([
  ["start-requestVPNPermission", "ConnectionFailure.missingVpnPermission(message: null)"],
  ["start-requestNotificationPermission", "ConnectionFailure.missingNotificationPermission(message: null)"],
  ["start-emptyConfiguration", "ConnectionFailure.invalidConfig(message: null)"],
  ["start-startCommandServer", unexpected("startCommandServer")],
  ["start-startFailed", unexpected("startFailed")],
  ["start-serviceLost", "ConnectionFailure.serviceLost(message: null)"],
  ["start-unknown", unexpected("failed to start core")],
  ["start-tun-denied", "ConnectionFailure.missingPrivilege()"],
  ["start-tun-in-use", "ConnectionFailure.tunAddressInUse()"],
])("%s fails the start with %s, and the next start works", async (scenario, problem) => {
  device.scenarios.turn(scenario);
  const result = await core.start(...profile);
  // Turned off before anything is checked, because the second start must find a device without the
  // fault.
  device.scenarios.turn(scenario, false);
  expect(result.ok ? "success" : String(result.failure)).toBe(problem);
  await expect.poll(() => statuses.at(-1)).toBe("CoreStopped");
  expect(await core.start(...profile)).toEqual(success());
});

test.each([
  ["is lost before it has said anything", "/WatchStatus", NEVER, "ConnectionFailure.serviceLost(message: null)"],
  ["can't be reached", "/Start", throwError(() => new Error("cut")), unexpected("background core is not started yet!")],
])("a core that %s fails the start", async (_, call, answer, problem) => {
  // Taken before the spy is set, or the mock would call itself. The slash in `/Start` keeps a call
  // to `Restart` from matching. An error from the network becomes a `ConnectError` with
  // `Code.Unavailable`, which the service words as "background core is not started yet!".
  const { request } = platform.network;
  vi.spyOn(platform.network, "request").mockImplementation((asked, body) =>
    asked.url.endsWith(call) ? answer : request(asked, body),
  );
  device.scenarios.turn("service-lost");
  const result = await core.start(...profile);
  device.scenarios.turn("service-lost", false);
  expect(result.ok ? "success" : String(result.failure)).toBe(problem);
});

/** Has the platform host begin with a method only when the returned function is called. */
function delay(method: string) {
  const { invoke } = platform.channels as UntypedChannels;
  let begin = () => {};
  const begun = new Promise<void>((resolve) => {
    begin = resolve;
  });
  vi.spyOn(platform.channels as UntypedChannels, "invoke").mockImplementation(async (channel, asked, args) => {
    if (asked === method) await begun;
    return invoke(channel, asked, args);
  });
  // A promise runs its executor at once, so `begin` is already the function that resolves it.
  return begin;
}

test("whenever a stop overtakes a start, both succeed and nothing runs in the end", async () => {
  // With undefined, the stop is called before the start has got past its first wait; the other
  // delays let the start get further. Each round leaves nothing running, so the next can start
  // afresh.
  for (const milliseconds of [undefined, 0, 5, 20]) {
    const starting = core.start(...profile);
    if (milliseconds !== undefined) await new Promise((resolve) => setTimeout(resolve, milliseconds));
    expect(await core.stop()).toEqual(success());
    // A start that was overtaken counts as cancelled, not failed, since `stop` has raised the
    // count of calls that `start` compares.
    expect(await starting).toEqual(success());
    expect(statuses.at(-1)).toBe("CoreStopped");
    // The status alone could be wrong, so a call to the background core must find nobody
    // answering.
    await expect(core.coreInterface.bgClient.getSystemInfo({})).rejects.toMatchObject({ code: Code.Unavailable });
  }
});

test("a stop during a reload does not end in a restart", async () => {
  await core.start(...profile);
  const { request } = platform.network;
  // Keeps the hot reload pending until the test ends it with an error.
  const reload = new Subject<never>();
  const asked: string[] = [];
  vi.spyOn(platform.network, "request").mockImplementation((call, body) => {
    asked.push(call.url.split("/").at(-1) ?? "");
    return call.url.endsWith("HotReload") ? reload : request(call, body);
  });
  const reloading = core.reload(...profile);
  await core.stop();
  // The failure arrives after the stop. Normally a failed hot reload leads to a restart, which
  // here would bring the tunnel back up.
  reload.error(new Error("cut"));
  expect(await reloading).toEqual(success());
  expect(asked).not.toContain("Restart");
});

test("a reload that is refused becomes a restart", async () => {
  await core.start(...profile);
  device.scenarios.turn("reload-refused");
  expect(await core.reload(...profile)).toEqual(success());
  device.scenarios.turn("reload-refused", false);
  // One each for the setup, the start and the restart that replaced the refused reload.
  expect(container.read(coreRestartSignalProvider)).toBe(3);
});

test("a stop is told to whoever waits for it, even when nothing ran", async () => {
  await core.stop();
  // The first comes with the load, the second with the stop.
  expect(statuses).toEqual(["CoreStopped", "CoreStopped"]);
});

/** Time passes as ever, and can jump ahead. */
const holdClock = () =>
  vi.useFakeTimers({
    shouldAdvanceTime: true,
    toFake: ["setTimeout", "clearTimeout", "setInterval", "clearInterval", "performance", "Date"],
  });

// These follow the limits in `CrashWatch`: 3.8 s stays below 4 s, 4.1 s is noticed when the stop
// ends, and 9 s has already passed the timer at 8 s, after which the end of the stop adds no
// second suspicion.
test.each([
  [3.8, 0],
  [4.1, 1],
  [9, 1],
])("a stop that takes %d s raises %d suspicions of a crash", async (seconds, count) => {
  await core.start(...profile);
  const suspicions = vi.fn();
  core.coreInterface.coreCrashes.subscribe(suspicions);
  const begin = delay("stop");
  // The clock has to be faked before the stop begins, so that its timers and its time readings
  // follow the same clock.
  holdClock();
  const stopping = core.stop();
  await vi.advanceTimersByTimeAsync(seconds * 1000);
  begin();
  expect(await stopping).toEqual(success());
  expect(suspicions).toHaveBeenCalledTimes(count);
});

test("a host that never stops the core is a failure, not a stop", async () => {
  await core.start(...profile);
  const suspicions = vi.fn();
  core.coreInterface.coreCrashes.subscribe(suspicions);
  const begin = delay("stop");
  holdClock();
  const stopping = core.stop();
  await vi.advanceTimersByTimeAsync(8000);
  expect(suspicions).toHaveBeenCalledTimes(1);
  // Together with the 8 s above this makes the 12 s after which the stop gives up.
  await vi.advanceTimersByTimeAsync(4000);
  expect(await stopping).toEqual(failure("managed core stop timed out after 12s"));
  expect(suspicions).toHaveBeenCalledTimes(1);
  // The first status is skipped because it is the "CoreStopped" from the load, before the run.
  expect(statuses.slice(1)).not.toContain("CoreStopped");
  // Releases the host call that is still held back.
  begin();
});

test("a run is looked at once it has had time to crash", async () => {
  // Here the clock is faked before the start, because the check 20 s later is a timer that the
  // start sets.
  holdClock();
  const suspicions = vi.fn();
  core.coreInterface.coreCrashes.subscribe(suspicions);
  await core.start(...profile);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(suspicions).toHaveBeenCalledTimes(1);
  await core.reload(...profile);
  await core.stop();
  await core.start(...profile);
  await core.stop();
  // The second start was stopped before its 20 s were over, which cancelled its check, so the
  // count stays at one.
  await vi.advanceTimersByTimeAsync(20_000);
  expect(suspicions).toHaveBeenCalledTimes(1);
});
