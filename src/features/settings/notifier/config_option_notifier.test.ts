/*
 * Checks how changed options reach a running tunnel, and what becomes of the kill switch and the
 * user's own stop when a step is refused, hangs or comes late. Each test begins with a connected
 * tunnel and empty records of calls and statuses. Scenarios make the device fail in a named way,
 * while `hold` keeps a named call waiting until it is released. Where long waits matter, the
 * timers are faked, and `afterEach` brings the real ones back.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { ScenarioName } from "../../../../host/core/scenarios.ts";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { ConnectionForTest } from "../../../../testing/connection_for_test.ts";
import { appDirectoriesProvider } from "../../../core/directories/app_directories_provider.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { connectionNotifierProvider } from "../../connection/notifier/connection_notifier.ts";
import { toggleConnectionFromDesktop } from "../../desktop_control/notifier/desktop_actions.ts";
import { runWidgetCommand } from "../../home_widget/notifier/widget_command.ts";
import { rulesNotifierProvider } from "../../route_rules/data/rules_notifier.ts";
import { ConfigOptions } from "../data/config_options.ts";
import { configOptionNotifierProvider } from "./config_option_notifier.ts";

let device: DevelopmentDevice;
let its: ConnectionForTest;
beforeEach(async () => {
  device = createDevice();
  device.scenarios.speed = 100;
  its = new ConnectionForTest(device.connect());
  await its.load();
  // The listener has nothing to do but keep the notifier in use, so that it watches the options
  // and reloads the tunnel.
  its.app.listen(configOptionNotifierProvider, () => {});
  await its.addProfile("Home");
  await its.tap();
  await expect.poll(() => its.status?.name).toBe("connected");
  // Drops what connecting has left behind, so that `commands` shows only what the test itself
  // brings about.
  its.calls = [];
  its.statuses = [];
});
afterEach(async () => {
  vi.useRealTimers();
  its.app.dispose();
  await device.close();
});

/**
 * Asks the VPN service rather than the app's options, so it tells what is in force and not what
 * was wished for.
 */
const running = async () => (await device.vpnService()).settingsOf("background");
/**
 * A new tunnel shows up as both "start" and "Start", which are two different calls; a reload in
 * place shows up as "HotReload" alone.
 */
const commands = () => its.calls.filter((call) => ["start", "stop", "Start", "HotReload", "Restart"].includes(call));
const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));
const stopFromOutside = async () => void (await device.vpnService()).stop();

/**
 * The faked clock also runs on with real time, so polling and short pauses still end. Only the
 * timers are faked, not the date.
 */
const fakeTime = () =>
  vi.useFakeTimers({ shouldAdvanceTime: true, toFake: ["setTimeout", "clearTimeout", "setInterval", "clearInterval"] });

/** Lets the faked time run until the user is told of a failure. */
const untilTold = () => vi.waitUntil(() => vi.advanceTimersByTimeAsync(1000).then(() => its.dialogs.length), 30_000);

async function changeMode() {
  const { serviceMode } = ConfigOptions;
  await its.app.read(serviceMode.notifier).update(its.app.read(serviceMode) === "tun" ? "proxy" : "tun");
}

async function changeOption() {
  await its.app.read(ConfigOptions.findProcess.notifier).update(!its.app.read(ConfigOptions.findProcess));
}

async function reloadProfile() {
  await its.app.read(connectionNotifierProvider.notifier).reconnect({ isForced: true });
}

test("options that change together reach the running tunnel with one reload", async () => {
  const { blockQuic, findProcess } = ConfigOptions;
  await pause(200); // the look at the start is over
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  await its.app.read(blockQuic.notifier).update(false);
  // The first change would be applied after 100 ms. At 90 the second one clears that timer and
  // sets its own, which runs out within the next 100, so a single reload carries both.
  vi.advanceTimersByTime(90);
  await its.app.read(findProcess.notifier).update(true);
  vi.advanceTimersByTime(100);
  vi.useRealTimers();
  await expect.poll(running).toMatchObject({ "block-quic": false, "find-process": true });
  await expect.poll(() => its.statuses.at(-1)).toBe("connected");
  expect(commands()).toEqual(["HotReload"]);
});

test("what is changed while the tunnel starts is in force once it runs, also when it ran so before", async () => {
  const { ipv6Mode } = ConfigOptions;
  await its.tap();
  await its.app.read(ipv6Mode.notifier).update("preferIPv6");
  its.hold("Start");
  const starting = its.tap();
  // By now the start is under way with preferIPv6, so the next change comes too late for it and
  // has to follow once the tunnel runs.
  await expect.poll(() => its.calls).toContain("Start");
  await its.app.read(ipv6Mode.notifier).update("ipv4Only");
  its.hold("");
  await starting;
  await expect.poll(running).toMatchObject({ "ipv6-mode": "ipv4_only" });
});

test.each<[ScenarioName[]]>([
  [["settings-refused"]],
  [["background-settings-refused"]],
  [["reload-refused", "restart-refused"]],
])("a kill switch that the tunnel never took goes off again, and the user is told once: %s", async (scenarios) => {
  const { killSwitch } = ConfigOptions;
  for (const name of scenarios) device.scenarios.turn(name);
  await its.app.read(killSwitch.notifier).update(true);
  await expect.poll(() => its.app.read(killSwitch)).toBe(false);
  // Turning the switch off is a change too and sets the 100 ms timer again. The pause outlasts it,
  // so a second dialog would be seen.
  await pause(300);
  expect([its.status?.name, its.dialogs.length]).toEqual(["connected", 1]);
});

test.each([
  ["killSwitch", false],
  ["killSwitchCustomRouting", true],
] as const)("while the routing rules can't be read, %s stays %s as in the running tunnel", async (name, value) => {
  const { killSwitch, killSwitchCustomRouting, remoteDnsAddress } = ConfigOptions;
  await its.app.read(remoteDnsAddress.notifier).update("local");
  await its.app.read(killSwitchCustomRouting.notifier).update(true);
  await its.app.read(killSwitch.notifier).update(value);
  await expect.poll(running).toMatchObject({ "kill-switch": value, "remote-dns-address": "local" });

  const { baseDir } = await its.app.read(appDirectoriesProvider.future);
  // With broken rules no options can be built, so the change can't reach the tunnel. The notifier
  // also watches the two switches by themselves, and so it still runs and puts the changed one
  // back.
  await its.app.read(platformProvider).files.write(`${baseDir}/route_rule.proto`, new TextEncoder().encode("broken"));
  its.app.invalidate(rulesNotifierProvider);
  await its.app.read(ConfigOptions[name].notifier).update(!value);
  await expect.poll(() => its.dialogs.length).toBe(1);
  await expect.poll(() => its.app.read(ConfigOptions[name])).toBe(value);
});

test("custom routing is on again when the tunnel still lets sites out, but not after another refusal", async () => {
  const { killSwitch, killSwitchCustomRouting, remoteDnsAddress } = ConfigOptions;
  // The local DNS server marks a tunnel that still lets sites out: once custom routing is off, the
  // running options have an HTTPS address in its place.
  await its.app.read(remoteDnsAddress.notifier).update("local");
  await its.app.read(killSwitchCustomRouting.notifier).update(true);
  await its.app.read(killSwitch.notifier).update(true);
  await expect.poll(running).toMatchObject({ "kill-switch": true, "remote-dns-address": "local" });
  const refused = async (change: () => Promise<unknown>) => {
    its.dialogs = [];
    device.scenarios.turn("settings-refused");
    await change();
    await expect.poll(() => its.dialogs.length).toBe(1);
    // Leaves time for another attempt or a second dialog before the scenario is turned off and the
    // result is read.
    await pause(1500);
    device.scenarios.turn("settings-refused", false);
    return [its.app.read(killSwitch), its.app.read(killSwitchCustomRouting), its.dialogs.length];
  };
  const turnOff = () => its.app.read(killSwitchCustomRouting.notifier).update(false);
  // The reload was refused, so the tunnel still runs with custom routing, and the option goes back
  // to on to say so.
  expect(await refused(turnOff)).toEqual([true, true, 1]);
  await turnOff();
  await expect.poll(running).toMatchObject({ "remote-dns-address": "https://1.1.1.1/dns-query" });
  // The tunnel now runs without custom routing. Refusing an unrelated option must therefore not
  // turn it on.
  expect(await refused(changeOption)).toEqual([true, false, 1]);
});

// The first two rows fail at the start and at the stop of a new tunnel; in the third the reload is
// refused and then the start that follows it. In none does a tunnel go on without the switch, so
// there is nothing to take back.
test.each<[ScenarioName[], "proxy" | "tun", string]>([
  [["start-requestVPNPermission"], "proxy", "disconnected"],
  [["stop-hangs"], "proxy", "notResponding"],
  [["reload-refused", "start-startFailed"], "tun", "disconnected"],
])("a kill switch stays on for the next tunnel if this one ends over it: %s", async (scenarios, mode, status) => {
  const { killSwitch, serviceMode } = ConfigOptions;
  await its.app.read(serviceMode.notifier).update(mode);
  // The mode has to be in force before the scenarios are turned on, or they would already hit this
  // change.
  await its.app.read(connectionNotifierProvider.notifier).reconnect();
  for (const name of scenarios) device.scenarios.turn(name);
  fakeTime();
  await its.app.read(killSwitch.notifier).update(true);
  await untilTold();
  await expect.poll(() => its.status?.name).toBe(status);
  await pause(1500);
  expect(its.app.read(killSwitch)).toBe(true);

  for (const name of scenarios) device.scenarios.turn(name, false);
  // After a hanging stop the tunnel comes back by itself, so only a disconnected one needs a tap.
  if (status === "disconnected") await its.tap();
  await expect.poll(() => its.status?.name).toBe("connected");
  expect(await running()).toMatchObject({ "kill-switch": true });
});

test("a kill switch stays on also when the end of its tunnel is told late", async () => {
  const { killSwitch } = ConfigOptions;
  for (const name of ["reload-refused", "start-startFailed"] as const) device.scenarios.turn(name);
  // The failure is told while the app has not yet heard that the tunnel is gone. The switch must
  // not be turned off on the strength of that outdated status.
  its.hold("events");
  await its.app.read(killSwitch.notifier).update(true);
  await expect.poll(() => its.dialogs.length).toBe(1);
  its.hold("");
  await expect.poll(() => its.status?.name).toBe("disconnected");
  expect(its.app.read(killSwitch)).toBe(true);
});

test("an option that is taken back during its reload does not stay in force", async () => {
  const { blockQuic } = ConfigOptions;
  const before = its.app.read(blockQuic);
  // The first reload is held with the new value on its way. Taking the option back must still
  // cause a second one, although the value then equals the one from before both.
  its.hold("HotReload");
  await its.app.read(blockQuic.notifier).update(!before);
  await expect.poll(commands).toEqual(["HotReload"]);
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  await its.app.read(blockQuic.notifier).update(before);
  // Gets past the 100 ms delay while the first reload is still held, so the second has to wait
  // behind it.
  await vi.advanceTimersByTimeAsync(200);
  vi.useRealTimers();
  its.hold("");
  await expect.poll(commands).toEqual(["HotReload", "HotReload"]);
  expect(await running()).toMatchObject({ "block-quic": before });
});

test("another service mode needs a new tunnel, which waits for a slow stop", async () => {
  its.hold("stop");
  await its.app.read(ConfigOptions.serviceMode.notifier).update("proxy");
  await expect.poll(() => its.calls).toContain("stop");
  fakeTime();
  // This is longer than the 12 s after which the hanging stop of the next test is given up. Here
  // the app must go on waiting, without a dialog.
  await vi.advanceTimersByTimeAsync(16_000);
  vi.useRealTimers();
  expect(its.status?.name).toBe("disconnecting");
  its.hold("");
  await expect.poll(() => its.statuses.at(-1)).toBe("connected");
  expect(commands()).toEqual(["stop", "start", "Start"]);
  expect(await running()).toMatchObject({ "enable-tun": false });
  expect(its.dialogs).toEqual([]);
});

test("a stop that hangs fails the change of mode once, and the tunnel comes back when it has ended", async () => {
  device.scenarios.turn("stop-hangs");
  fakeTime();
  await changeMode();
  await vi.waitUntil(() => vi.advanceTimersByTimeAsync(1000).then(() => its.status?.name === "notResponding"), 10_000);
  await vi.advanceTimersByTimeAsync(1000);
  vi.useRealTimers();
  // The match also fixes the length of the list, so a second dialog would fail it.
  await expect.poll(() => its.dialogs).toMatchObject([{ message: "managed core stop timed out after 12s" }]);
  device.scenarios.turn("stop-hangs", false);
  await expect.poll(() => its.status?.name).toBe("connected");
  // One stop is enough: the new tunnel starts when the hanging stop ends, not through another try.
  expect(commands()).toEqual(["stop", "start", "Start"]);
  expect(await running()).toMatchObject({ "enable-tun": false });
});

test.each<[string, () => void, () => unknown]>([
  ["it hangs", () => device.scenarios.turn("stop-hangs"), () => its.tap()],
  ["it hangs, and came from the notification", () => device.scenarios.turn("stop-hangs"), stopFromOutside],
  ["the device doesn't answer", () => its.hold("stop"), () => its.tap()],
])("no change undoes the user's stop while %s", async (_, obstruct, stop) => {
  obstruct();
  fakeTime();
  // Not awaited, because this stop can't finish before the obstacle is removed below.
  void stop();
  await untilTold();
  vi.useRealTimers();
  // The last check would find this true again if one of the changes had counted as a start by the
  // user.
  await its.app.read(Preferences.startedByUser.notifier).update(false);
  its.calls = [];
  for (const change of [changeOption, reloadProfile, changeMode]) {
    await change();
    // Outlasts the 100 ms delay, so each change is tried by itself and not merged with the next.
    await pause(300);
  }
  its.hold("");
  device.scenarios.turn("stop-hangs", false);
  await expect.poll(() => its.status?.name).toBe("disconnected");
  await pause(500);
  expect([commands(), its.app.read(Preferences.startedByUser)]).toEqual([[], false]);

  // Once the user starts the tunnel again, changes get through as before; the stop must not block
  // them for longer.
  await its.tap();
  await changeOption();
  await expect.poll(commands).toContain("HotReload");
});

test.each([
  ["the tray", () => toggleConnectionFromDesktop(its.app)],
  [
    "the widget",
    () => {
      device.user.tapsWidget("disconnect");
      return runWidgetCommand(its.app, "disconnect");
    },
  ],
])("a stop from %s holds while a change of mode waits for its own", async (_, stop) => {
  device.scenarios.turn("stop-hangs");
  await changeMode();
  await expect.poll(commands).toEqual(["stop"]);
  void stop();
  // The stop has to be on record before the hanging one ends, as that end is the moment when the
  // change of mode would start its new tunnel.
  await expect.poll(() => its.app.read(Preferences.startedByUser)).toBe(false);
  device.scenarios.turn("stop-hangs", false);
  await expect.poll(() => its.status?.name).toBe("disconnected");
  await pause(300);
  expect(commands()).not.toContain("start");
});

// Held at the settings, no reload has been sent yet and none may follow. Held at "HotReload", the
// first is already out, and the second must not be sent after it.
test.each([
  ["ChangeKorvaneSettings", []],
  ["HotReload", ["HotReload"]],
])("a stop from the notification ends the reloads that wait at %s", async (phase, sent) => {
  its.hold(phase);
  const reloads = [reloadProfile(), reloadProfile()];
  await expect.poll(() => its.calls).toContain(phase);
  await stopFromOutside();
  await expect.poll(() => its.status?.name).toBe("disconnected");
  await its.app.read(Preferences.startedByUser.notifier).update(false);
  its.hold("");
  await Promise.all(reloads);
  expect([commands(), its.dialogs, its.app.read(Preferences.startedByUser)]).toEqual([sent, [], false]);
});
