/*
 * Runs the connection notifier against a development device, from taps on the connect button down
 * to what the service runs. Each test gets a fresh device and a page with one profile, "Home".
 * Scenarios make the device fail, while `hold` keeps a named call from finishing until it is given
 * an empty name, so that a test can act in the middle of a start or stop. Results are read from
 * the shown statuses, the recorded calls and dialogs, and the profile that really runs.
 */
import { once } from "node:events";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { filter, firstValueFrom } from "rxjs";
import { afterAll, afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import type { ScenarioName } from "../../../../host/core/scenarios.ts";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { ConnectionForTest } from "../../../../testing/connection_for_test.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { valueOrThrow } from "../../../core/utils/result.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { SingboxConfigOption } from "../../../singbox/model/singbox_config_option.ts";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { profilePathResolverProvider } from "../../profile/data/profile_path_resolver.ts";
import { profileRepositoryProvider } from "../../profile/data/profile_repository.ts";
import { appProxyProvider } from "../../settings/data/app_proxy.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { configOptionNotifierProvider } from "../../settings/notifier/config_option_notifier.ts";
import { connectionNotifierProvider } from "./connection_notifier.ts";

let device: DevelopmentDevice;
let its: ConnectionForTest;
/**
 * Serves the remote profile's content to the whole file. Port 0 lets the system choose a free one.
 */
const server = createServer((_, response) => response.end("trojan://secret@a.example:443#A")).listen(0, "127.0.0.1");

beforeEach(async () => {
  device = createDevice();
  device.scenarios.speed = 100;
  its = new ConnectionForTest(device.connect());
  await its.load();
  await its.addProfile("Home");
});
afterEach(async () => {
  // Real timers return first, so that neither the teardown nor the next test runs on a faked
  // clock.
  vi.useRealTimers();
  its.app.dispose();
  await device.close();
});
afterAll(() => void server.close());

/**
 * These helpers are functions because `its` and `device` are replaced before each test.
 */
const notifier = () => its.app.read(connectionNotifierProvider.notifier);
const profiles = () => its.app.read(profileRepositoryProvider.future);
const coreStatuses = () => its.app.read(korvaneCoreServiceProvider).watchStatus();
/**
 * Goes past the notifier, which learns of this stop only from the core's reports.
 */
const stopFromOutside = async () => void (await device.vpnService()).stop();
const activeProfile = async () => {
  const profile = await its.app.read(activeProfileProvider.future);
  if (!profile) throw new Error("no profile is active");
  return profile;
};

/** Taps, and waits until the tunnel carries traffic. */
async function connect() {
  // A finished tap only means that the start has returned; the status may still be "waiting",
  // hence the poll.
  await its.tap();
  await expect.poll(() => its.status?.name).toBe("connected");
}

const runs = () => its.runningProfile();

test("one tap connects, and the next one disconnects", async () => {
  await connect();
  expect(its.app.read(Preferences.startedByUser)).toBe(true);
  expect(await runs()).toBe("Home");
  await its.tap();
  // "waiting" shows up although the start is still pending, because a core that runs takes
  // precedence over a pending "connecting".
  expect(its.statuses).toEqual(["disconnected", "connecting", "waiting", "connected", "disconnecting", "disconnected"]);
  expect(its.app.read(Preferences.startedByUser)).toBe(false);
  expect(its.dialogs).toEqual([]);
});

test.each<[ScenarioName, string]>([
  ["start-requestVPNPermission", "ConnectionFailure.missingVpnPermission"],
  ["start-emptyConfiguration", "ConnectionFailure.invalidConfig"],
  ["start-tun-denied", "ConnectionFailure.missingPrivilege"],
  ["settings-refused", "ConnectionFailure.unexpected"],
  ["background-settings-refused", "ConnectionFailure.unexpected"],
])("%s is told once, stays the reason, and the next tap connects", async (scenario, reason) => {
  device.scenarios.turn(scenario);
  await its.tap();
  device.scenarios.turn(scenario, false);
  // Later reports of a plain stop must not replace the failure, which names the cause, nor add
  // another status to the list.
  await (await device.vpnService()).stop(); // the service has told all that it has to say
  expect(its.status).toMatchObject({ name: "disconnected", connectionFailure: { name: reason } });
  expect(its.statuses).toEqual(["disconnected", "connecting", "disconnected"]);
  await expect.poll(() => its.app.read(Preferences.startedByUser)).toBe(false);
  await connect();
  // Still one alert after the successful start, so neither the late reports nor the second tap has
  // told the failure again.
  await expect.poll(() => its.dialogs).toHaveLength(1);
});

test("a program that holds the app's own port is in the way of one tap only", async () => {
  const other = createServer().listen(its.app.read(appProxyProvider)?.port, "127.0.0.1");
  onTestFinished(() => void other.close());
  // Without this wait the app could take the port first, and the tap would succeed.
  await once(other, "listening");
  await its.tap();
  expect(String(its.status)).toContain("EADDRINUSE");
  // The other server listens until the test has finished, so this start has to succeed with the
  // old port still taken.
  await connect();
});

test("a start runs with its own options, although another profile is validated meanwhile", async () => {
  its.hold("start");
  const starting = its.tap();
  await expect.poll(() => its.calls).toContain("start");
  const other = its.app.read(profilePathResolverProvider).file("other");
  const options = new SingboxConfigOption({ "chain-status": "extra_security" });
  // Validating hands its options to the "front" settings while the start is held. The start must
  // still give its own to the "background" ones, which is why the two differ below.
  await its.app.read(korvaneCoreServiceProvider).validateConfigByPath(other, other, "", { options });
  const service = await device.vpnService();
  expect(service.settingsOf("front")).toMatchObject({ "chain-status": "extra_security" });
  its.hold("");
  await starting;
  expect(service.settingsOf("background")).toMatchObject({ "chain-status": "off" });
});

test("a tap stops a start in each of its phases, for good", async () => {
  const { port } = server.address() as AddressInfo;
  const url = `http://127.0.0.1:${port}/`;
  valueOrThrow(await (await profiles()).upsertRemote(url, { activate: true }));
  await expect.poll(async () => (await activeProfile()).type).toBe("remote");
  const { files } = its.app.read(platformProvider);
  // Without its file the profile has to be downloaded before it can run, which gives the start its
  // "FetchUrl" phase.
  await files.remove(its.app.read(profilePathResolverProvider).file((await activeProfile()).id));
  for (const phase of ["FetchUrl", "ChangeKorvaneSettings", "Start"]) {
    // Calls of the previous round would satisfy the poll below before this start has reached the
    // phase.
    its.calls.length = 0;
    its.hold(phase);
    const starting = its.tap();
    await expect.poll(() => its.calls).toContain(phase);
    await its.tap();
    // The stop is shown while the held call is still open. Once that call is let go, its start
    // belongs to an aborted attempt and must not bring the tunnel up.
    expect([phase, its.status?.name]).toEqual([phase, "disconnected"]);
    its.hold("");
    await starting;
    expect([phase, await runs(), its.status?.name]).toEqual([phase, "nothing", "disconnected"]);
  }
  await connect();
  expect(await runs()).toBe("Remote Profile");
  expect(its.dialogs).toEqual([]);
});

test("a start that takes long is left alone", async () => {
  // With `shouldAdvanceTime` the faked clock also moves by itself, so that polls and the device
  // don't stand still.
  vi.useFakeTimers({ shouldAdvanceTime: true, toFake: ["setTimeout", "clearTimeout", "setInterval", "clearInterval"] });
  its.hold("Start");
  const starting = its.tap();
  await expect.poll(() => its.calls).toContain("Start");
  // Ten seconds span several rounds of the 3-second check for abandoned starts. It has to pass
  // over this one, which is still pending on this page.
  await vi.advanceTimersByTimeAsync(10_000);
  its.hold("");
  await starting;
  // Reconnects take turns, so this one returns only after any that was queued before it, and a
  // reload would be among the calls by now.
  await notifier().reconnect();
  expect(its.calls).not.toContain("HotReload");
});

test("taps in quick succession end in a state that is true, and the next start works", async () => {
  // A status on its way, such as "connecting", equals neither name, so this holds only once the
  // tunnel has settled and the page tells what really runs.
  const isTrue = async () => its.status?.name === ((await runs()) === "nothing" ? "disconnected" : "connected");
  for (const gap of [0, 5, 20, 60]) {
    for (let taps = 0; taps < 3; taps++) {
      // The taps aren't awaited, so that they overlap and abort each other's attempts.
      void its.tap();
      await new Promise((resolve) => setTimeout(resolve, gap));
    }
    await expect.poll(isTrue).toBe(true);
  }
  // The taps may have left the tunnel up, and then the tap in `connect` would stop it instead of
  // starting it.
  await notifier().abortConnection();
  await connect();
  expect(its.dialogs).toEqual([]);
});

test("a profile that lost its configuration for good says so", async () => {
  const id = await its.addProfile("Lost");
  valueOrThrow(await (await profiles()).setAsActive(id));
  await expect.poll(async () => (await activeProfile()).id).toBe(id);
  // The remote profile above fetches a removed file again; here the start has to fail and say what
  // the user can do.
  await its.app.read(platformProvider).files.remove(its.app.read(profilePathResolverProvider).file(id));
  await its.tap();
  const message = "This profile's configuration is missing. Update the profile, or add it again.";
  await expect.poll(() => its.dialogs).toEqual([{ type: "Invalid configuration", message }]);
});

test("a page that is loaded while the tunnel runs finds it, and leaves it alone", async () => {
  await connect();
  await its.load();
  its.app.listen(configOptionNotifierProvider, () => {});
  await expect.poll(() => its.status?.name).toBe("connected");
  // That something does not happen can't be polled for, so a needless reload gets time to show up.
  // The new page does compare what runs with what is wanted, and must find them equal.
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(its.statuses).toEqual(["connecting", "connected"]);
  expect(its.calls).not.toContain("HotReload");
  await its.tap();
  expect(await runs()).toBe("nothing");
});

test("a lost service is shown with its reason, and the next tap connects", async () => {
  device.scenarios.turn("service-lost");
  await its.tap();
  await expect.poll(() => String(its.status)).toContain("serviceLost");
  device.scenarios.turn("service-lost", false);
  await connect();
  // The loss comes as a report of the core and not as the result of a start, so the status tells
  // it without an alert.
  expect(its.dialogs).toEqual([]);
});

test("a tunnel that can't be stopped is shown as running, and can be stopped again", async () => {
  await connect();
  its.hold("stop");
  vi.useFakeTimers({ shouldAdvanceTime: true, toFake: ["setTimeout", "clearTimeout", "setInterval", "clearInterval"] });
  const stopping = its.tap();
  // Reaches the time limit of a stop. The core has not reported that it is stopping, so the status
  // falls back to its last report, "connected".
  await vi.advanceTimersByTimeAsync(12_000);
  await stopping;
  expect(its.status?.name).toBe("connected");
  await expect.poll(() => its.dialogs).toMatchObject([{ message: "managed core stop timed out after 12s" }]);
  its.hold("");
  await its.tap();
  expect(its.status?.name).toBe("disconnected");
  expect(its.dialogs).toHaveLength(1);
});

test.each([
  ["the page's own", () => void its.tap()],
  ["one from before the page was loaded", () => stopFromOutside().then(() => its.load())],
])("a stop that hangs is told, and the tunnel is not shown as well until it has ended: %s", async (_, stop) => {
  await connect();
  device.scenarios.turn("stop-hangs");
  vi.useFakeTimers({ shouldAdvanceTime: true, toFake: ["setTimeout", "clearTimeout", "setInterval", "clearInterval"] });
  await stop();
  // Only a core that has reported its stop becomes "notResponding" at the time limit, and for a
  // stop from outside the limit counts from that report.
  await firstValueFrom(coreStatuses().pipe(filter(({ name }) => name === "CoreStopping")));
  await vi.advanceTimersByTimeAsync(12_000);
  await expect.poll(() => its.status?.name).toBe("notResponding");
  device.scenarios.turn("stop-hangs", false);
  await expect.poll(() => its.status?.name).toBe("disconnected");
  // One alert in both cases: the limit on the page's own stop and the one on reported stops must
  // not both tell it.
  await expect.poll(() => its.dialogs).toMatchObject([{ message: "managed core stop timed out after 12s" }]);
});

test("the tunnel follows the active profile, also when it changes while the tunnel starts", async () => {
  const [first, second] = [await its.addProfile("First"), await its.addProfile("Second")];
  const activate = async (id: string) => valueOrThrow(await (await profiles()).setAsActive(id));
  await activate(first);
  its.hold("Start");
  const starting = its.tap();
  await expect.poll(() => its.calls).toContain("Start");
  // The change can't be followed yet, since a reconnect does nothing before the tunnel runs. It is
  // compared as soon as the core reports that it does.
  await activate(second);
  await expect.poll(async () => (await activeProfile()).id).toBe(second);
  its.hold("");
  await starting;
  await expect.poll(runs).toBe("Second");
  // Three changes in a row are followed one after another, and each turn plans anew, so the last
  // choice has to win.
  await activate(first);
  await activate(second);
  await activate(first);
  await expect.poll(runs).toBe("First");
  await expect.poll(() => its.status?.name).toBe("connected");
});

test("declined terms leave a running tunnel as it is, and are asked for once", async () => {
  await connect();
  its.app.listen(configOptionNotifierProvider, () => {});
  await its.app.read(ConfigOptions.chainStatus.notifier).update("unblocker");
  await expect.poll(() => its.dialogs).toMatchObject([{ engine: "psiphon" }, { type: "Psiphon license required" }]);
  // Leaves time for a second question, which must not come: the two dialogs are the question and
  // the alert about the refusal.
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(its.dialogs).toHaveLength(2);
  expect(its.status?.name).toBe("connected");
  await its.tap();
  // The first tap stops the tunnel and this one starts it. A start forgets earlier answers, so
  // question and alert come once more, which makes four dialogs, and this time the refusal fails
  // the start.
  await its.tap();
  await expect.poll(() => its.dialogs).toHaveLength(4);
  expect(String(its.status)).toContain("missingPsiphonLicense");
  its.answer = () => true;
  await connect();
});

test("what the tunnel refuses is told once, and tried again only after another change", async () => {
  // The returned value is the outcome for the options just stored, as `reconnect` waits for its
  // turn.
  const takes = async (isOn: boolean) => {
    await its.app.read(ConfigOptions.findProcess.notifier).update(isOn);
    return (await notifier().reconnect()).ok;
  };
  await connect();
  device.scenarios.turn("settings-refused");
  expect(await takes(true)).toBe(false);
  device.scenarios.turn("settings-refused", false);
  its.calls = [];
  // The device would accept the options by now, but they equal the refused run, so the failure is
  // returned without a single call.
  expect([await takes(true), its.calls]).toEqual([false, []]);
  // Switching back gives what already runs: nothing is reloaded, but the refusal is forgotten. The
  // same options are then offered again and accepted.
  expect([await takes(false), await takes(true)]).toEqual([true, true]);
  expect(its.dialogs).toHaveLength(1);
});

test("the tunnel ends when no active profile is left", async () => {
  await connect();
  const repository = await profiles();
  // Deleting the active profile may make another one active, so this goes on until none is left.
  while (its.app.read(activeProfileProvider).value) {
    const { id } = await activeProfile();
    valueOrThrow(await repository.deleteById(id));
    // Without this wait the next round could still see the deleted profile as active and delete it
    // twice.
    await expect.poll(() => its.app.read(activeProfileProvider).value?.id).not.toBe(id);
  }
  await expect.poll(() => its.status?.name).toBe("disconnected");
  expect(await runs()).toBe("nothing");
});
