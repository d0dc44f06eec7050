/*
 * Drives a connection on a simulated device and breaks into one change with another: a second
 * profile, an option, a stop, a deletion or a page that is loaded anew. Every test starts from the
 * same state, with Home running in tun mode. Most hold or slow down a call by its name, wait until
 * that call shows up in the harness's calls, act in the gap and then let it go on. What came of it
 * is read from several places that can disagree for a while: the active profile, the profile that
 * runs, the settings the device's service took, and the stored preferences. Since changes spread
 * in the background, results are mostly polled for.
 */
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { afterAll, afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { ConnectionForTest } from "../../../../testing/connection_for_test.ts";
import { appDirectoriesProvider } from "../../../core/directories/app_directories_provider.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { overlaysProvider } from "../../../core/router/overlays.ts";
import { failure, valueOrThrow } from "../../../core/utils/result.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { followAppLifecycle } from "../../app/notifier/follow_app_lifecycle.ts";
import { readActiveProfile } from "../../profile/data/active_profile.ts";
import { profileRepositoryProvider } from "../../profile/data/profile_repository.ts";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";
import { ProfileUnexpectedFailure } from "../../profile/model/profile_failure.ts";
import { profilesNotifierProvider } from "../../profile/notifier/profiles_notifier.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { configOptionNotifierProvider } from "../../settings/notifier/config_option_notifier.ts";
import { connectionNotifierProvider } from "./connection_notifier.ts";

// Without a page, the app is never out of sight.
vi.stubGlobal("document", Object.assign(new EventTarget(), { visibilityState: "visible" }));

/**
 * One device and one harness serve the whole run, so whatever a test leaves behind reaches the
 * next one unless beforeEach or afterEach puts it back.
 */
const device = createDevice();
device.scenarios.speed = 100;
const its = new ConnectionForTest(device.connect());
/**
 * Maps the name a profile was created with to its id. It isn't changed by a rename: the profile
 * that becomes "Warp 2" below is still found under Warp.
 */
let ids: Readonly<Record<string, string>> = {};

/**
 * Tests also call this halfway through, where it stands for a page that is loaded while the device
 * goes on. The listener belongs to the app of that load, so it has to be attached again each time.
 */
async function load() {
  await its.load();
  its.app.listen(configOptionNotifierProvider, () => {});
}

// Options are put back before a profile is started, so that the tunnel begins with them. The calls
// are emptied last, once the connection stands; otherwise a test that waits for a call could be
// satisfied by one from this setup.
beforeEach(async () => {
  device.switches.turn({ lifecycle: "resumed" });
  await load();
  its.answer = () => undefined;
  const options = [ConfigOptions.killSwitch, Preferences.warpConsentGiven, Preferences.startedByUser];
  for (const option of options) await its.app.read(option.notifier).update(false);
  await its.app.read(ConfigOptions.serviceMode.notifier).update("tun");
  ids = { Home: await its.addProfile("Home"), Work: await its.addProfile("Work") };
  // The extra line in its content makes this profile ask for terms when it is picked, which the
  // other two don't.
  ids = { ...ids, Warp: await its.addProfile("Warp", "#extra-security: warp") };
  await pick("Home");
  await its.tap();
  await expect.poll(() => its.status?.name).toBe("connected");
  its.calls = [];
});
// Held and slowed calls are let go before the connection is aborted, since the abort could
// otherwise wait for one of them. Profiles go last, when no tunnel needs them. The results of the
// deletions aren't looked at, because some tests have already deleted Home.
afterEach(async () => {
  vi.useRealTimers();
  its.hold("");
  its.slowCall = "";
  for (const name of device.scenarios.active.value) device.scenarios.turn(name, false);
  await its.app.read(connectionNotifierProvider.notifier).abortConnection();
  const profiles = await its.app.read(profileRepositoryProvider.future);
  for (const id of Object.values(ids)) await profiles.deleteById(id);
});
afterAll(async () => {
  its.app.dispose();
  await device.close();
});

const profiles = () => its.app.read(profileRepositoryProvider.future);
/**
 * Resolves once the choice is stored, not once the tunnel has followed it, which is why callers
 * poll for what runs. A refused choice throws here instead of failing later as a timeout.
 */
const pick = async (name: string) => void valueOrThrow(await (await profiles()).setAsActive(ids[name] ?? ""));
const active = async () => (await readActiveProfile(its.app))?.name;
/**
 * Counts only questions that are open now, whereas the harness's dialogs keep those that are gone.
 * Zero here with one dialog there means: asked once, then withdrawn.
 */
const questions = () => its.app.read(overlaysProvider).all.value.filter(({ isOpen }) => isOpen).length;
const turnKillSwitch = (isOn: boolean) => its.app.read(ConfigOptions.killSwitch.notifier).update(isOn);
const runs = () => its.runningProfile();
const turnMode = (mode: "tun" | "proxy") => its.app.read(ConfigOptions.serviceMode.notifier).update(mode);
/**
 * Asks the device's service and not the app's option, which changes before the tunnel does.
 */
const isTun = async () => (await device.vpnService()).settingsOf("background")["enable-tun"];
/**
 * Reads the stored note itself, past whatever the app holds in memory.
 */
const wantsTunnel = async () => (await its.app.read(platformProvider).preferences.load("plain")).started_by_user;
const hasKillSwitch = async () => (await device.vpnService()).settingsOf("background")["kill-switch"];

test("while terms wait for an answer, another choice takes over, and the question goes", async () => {
  // A promise that never settles keeps the question open, so only the second choice can remove it.
  its.answer = () => new Promise(() => {});
  await pick("Warp");
  await expect.poll(questions).toBe(1);
  await pick("Work");
  await expect.poll(runs).toBe("Work");
  expect([questions(), its.dialogs.length]).toEqual([0, 1]);
});

test("the terms stay open while an update changes their profile or an option that changes nothing", async () => {
  // Filled in when the question is asked. A second question would replace the function, but the
  // count of dialogs at the end rules that out.
  let accept = (_: boolean) => {};
  its.answer = () => new Promise<boolean>((resolve) => (accept = resolve));
  await pick("Warp");
  await expect.poll(questions).toBe(1);
  // The new name shows later that the updated profile is what runs, not the state from when the
  // question was asked.
  valueOrThrow(await (await profiles()).setUserOverride(ids.Warp ?? "", { name: "Warp 2", keepTop: 3 }));
  await its.app.read(ConfigOptions.unblockerMode.notifier).update("warp"); // no hop of that kind is on
  // Nothing is expected to happen, so there is nothing to poll for; the pause gives a wrongly
  // closed question time to vanish.
  await new Promise((resolve) => setTimeout(resolve, 200));
  accept(true);
  await expect.poll(runs).toBe("Warp 2");
  expect(its.dialogs).toHaveLength(1);
});

test("the tunnel doesn't wait for the terms of a profile that is picked during a change of mode", async () => {
  its.answer = () => new Promise(() => {});
  // Holding the stop keeps the change of mode half done while Warp is picked. After the release,
  // Home has to come up in proxy mode although the question is still open.
  its.hold("stop");
  await turnMode("proxy");
  await expect.poll(() => its.calls).toContain("stop");
  await pick("Warp");
  its.hold("");
  await expect.poll(questions).toBe(1);
  expect([await runs(), await isTun()]).toEqual(["Home", false]);
});

// The last value of a row is whether the service should have its kill switch on afterwards: true
// for the first, false for leaving the app, which changes no option.
test.each([
  ["a kill switch", () => turnKillSwitch(true), true],
  ["who leaves the app", () => device.switches.turn({ lifecycle: "paused" }), false],
])("%s doesn't wait for the terms of another profile", async (_, act, isProtected) => {
  // Only the dialog with an engine stays unanswered. The license dialog that follows is answered
  // at once, so it can't block the way back to Home.
  its.answer = (dialog) => ("engine" in dialog ? new Promise(() => {}) : undefined);
  await pick("Warp");
  await expect.poll(questions).toBe(1);
  await act();
  await expect.poll(active).toBe("Home");
  await expect.poll(hasKillSwitch).toBe(isProtected);
  expect([await runs(), questions()]).toEqual(["Home", 0]);
  expect(its.dialogs).toMatchObject([{ engine: "warp" }, { type: "WARP license required" }]);
});

test("a declined hop of the running profile keeps no kill switch out", async () => {
  // The default answer, undefined, counts as a no. The hop is then declined while Home runs on,
  // and the count of two dialogs at the end shows that the kill switch doesn't ask again.
  await (await profiles()).setUserOverride(ids.Home ?? "", { extraSecurity: "warp" });
  await expect.poll(() => its.dialogs).toMatchObject([{ engine: "warp" }, { type: "WARP license required" }]);
  await turnKillSwitch(true);
  await expect.poll(hasKillSwitch).toBe(true);
  expect([await runs(), its.dialogs.length]).toEqual(["Home", 2]);
});

/**
 * Replaces a profile's stored config with an encrypted one that the core can't run as it is.
 * Writing the file directly leaves the repository's entry alone, so the profile can still be
 * picked and is refused only when it should run.
 */
const lock = async (name: string) => {
  const { workingDir } = await its.app.read(appDirectoriesProvider.future);
  const core = its.app.read(korvaneCoreServiceProvider);
  const { content } = await core.configEncrypt("trojan://s@a.example:443#A", "open", "password");
  const file = `${workingDir}/configs/${ids[name]}.json`;
  await its.app.read(platformProvider).files.write(file, new TextEncoder().encode(String(content)));
};

test("a profile that can't run gives its place back to the one that does, and no tunnel ends for it", async () => {
  await lock("Work");
  await pick("Work");
  await expect.poll(() => its.dialogs).toMatchObject([{ type: "Invalid configuration" }]);
  await expect.poll(active).toBe("Home");
  // Second round: the refusal now falls into a change of mode whose stop is held. Home must come
  // back, and in proxy mode, so the change itself isn't lost with the refused profile.
  its.hold("stop");
  await turnMode("proxy");
  await expect.poll(() => its.calls).toContain("stop");
  await pick("Work");
  its.hold("");
  await expect.poll(active).toBe("Home");
  await expect.poll(runs).toBe("Home");
  expect(await isTun()).toBe(false);
  // Third round: the pick and the change back to tun follow each other without waiting for the
  // refusal in between.
  await pick("Work");
  await turnMode("tun");
  await expect.poll(active).toBe("Home");
  await expect.poll(isTun).toBe(true);
  await expect.poll(runs).toBe("Home");
});

test.each([
  ["before", false],
  ["after", true],
])("a refused profile that is picked again %s the other one is seen gives its place back again", async (_, isSeen) => {
  await lock("Work");
  const repository = await profiles();
  const { replaceActive } = repository;
  // Picks Work again at the very moment its place is given back. With isSeen the giving back has
  // finished by then; without it, it is still under way. Only the first call is replaced, so the
  // second refusal runs the original.
  const giving = vi.spyOn(repository, "replaceActive").mockImplementationOnce(async (...places) => {
    const result = replaceActive.apply(repository, places);
    if (isSeen) await result;
    await pick("Work");
    return result;
  });
  await pick("Work");
  // One call for each refusal; the two dialogs below match them.
  await expect.poll(() => giving.mock.calls).toHaveLength(2);
  await expect.poll(active).toBe("Home");
  expect([await runs(), its.dialogs.length]).toEqual(["Home", 2]);
});

test("a kill switch stays on although the profile that was picked after it can't run", async () => {
  await lock("Work");
  its.hold("HotReload");
  // Flips the option instead of setting a fixed value, because beforeEach doesn't reset it and a
  // value that is already set might cause no reload to hold.
  await its.app.read(ConfigOptions.findProcess.notifier).update(!its.app.read(ConfigOptions.findProcess));
  await expect.poll(() => its.calls).toContain("HotReload");
  await turnKillSwitch(true);
  await new Promise((resolve) => setTimeout(resolve, 200)); // by now it waits for its turn
  await pick("Work");
  its.hold("");
  await expect.poll(active).toBe("Home");
  await expect.poll(hasKillSwitch).toBe(true);
  expect(its.app.read(ConfigOptions.killSwitch)).toBe(true);
});

test("a profile that is picked before the start has ended is noted as running", async () => {
  // The first tap ends the tunnel from the setup, and the second starts it anew with a slow Start.
  // The status turns to connected before that call has ended, which is the gap Work is picked in.
  await its.tap();
  its.slowCall = "Start";
  void its.tap();
  await expect.poll(() => its.status?.name).toBe("connected");
  await pick("Work");
  await expect.poll(runs).toBe("Work");
  // Outlasts the slow call. If its end noted Home as running after all, the pick of Home below
  // could pass for no change and leave Work in the tunnel.
  await new Promise((resolve) => setTimeout(resolve, 400));
  await pick("Home");
  await expect.poll(runs).toBe("Home");
});

test("the tunnel ends if the profile that runs is gone, and the next one can't run", async () => {
  // Both remaining profiles are locked, so whichever takes Home's place can't run either. There is
  // nothing left to return to, and the stored wish for a tunnel has to go as well.
  for (const name of ["Work", "Warp"]) await lock(name);
  its.hold("HotReload");
  await pick("Work");
  await expect.poll(() => its.calls).toContain("HotReload");
  valueOrThrow(await (await profiles()).deleteById(ids.Home ?? ""));
  its.hold("");
  await expect.poll(runs).toBe("nothing");
  expect(await wantsTunnel()).toBe(false);
});

test("a change of mode goes on with the next profile if the one that ran is deleted meanwhile", async () => {
  its.hold("stop");
  await turnMode("proxy");
  await expect.poll(() => its.calls).toContain("stop");
  // Unlike in the test above, the next profile can run, so the held change has to finish with Work
  // and without a dialog.
  await pick("Work");
  valueOrThrow(await (await profiles()).deleteById(ids.Home ?? ""));
  its.hold("");
  await expect.poll(runs).toBe("Work");
  expect([await isTun(), its.dialogs]).toEqual([false, []]);
});

test("a stop from the notification holds during a change of mode", async () => {
  device.scenarios.turn("stop-hangs");
  await turnMode("proxy");
  await expect.poll(() => its.calls).toContain("stop");
  // Not awaited yet, because the stop may hang as long as the scenario is on. It has to begin
  // during the change of mode and may end only after the hang is lifted.
  const stopping = device.stopFromNotification();
  device.scenarios.turn("stop-hangs", false);
  await stopping;
  await expect.poll(() => its.status?.name).toBe("disconnected");
  // Leaves time for the interrupted change to start the tunnel again, which would show in the
  // checks below.
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect([await runs(), its.status?.name, await wantsTunnel()]).toEqual(["nothing", "disconnected", false]);
});

test.each(["ChangeKorvaneSettings", "start", "Start", "stop"])(
  "a page that ends at %s leaves no half of a tunnel",
  async (phase) => {
    // For a phase of starting, the tunnel is ended first so that the next tap starts it. For the
    // stop it has to run, since the change of mode is what gets interrupted. Names differ by case:
    // start and Start are separate calls.
    if (phase !== "stop") await its.tap();
    its.calls = [];
    its.hold(phase);
    if (phase === "stop") await turnMode("proxy");
    else void its.tap();
    await expect.poll(() => its.calls).toContain(phase);
    // The new page begins to load while the old one's call is still held, and is awaited only
    // after the release, so the two overlap.
    const loading = load();
    its.hold("");
    await loading;
    await expect.poll(() => its.status?.name).toBe("connected");
    // The mode tells which change was carried through: tun for the three starts, proxy for the
    // change that was cut off at its stop.
    expect([await runs(), await isTun()]).toEqual(["Home", phase !== "stop"]);
  },
);

test("a page that finds the tunnel of an ended page running doesn't start it again after a stop", async () => {
  await its.tap();
  void its.tap();
  await expect.poll(() => its.calls).toContain("Start");
  await load();
  await expect.poll(() => its.status?.name).toBe("connected");
  // Stops the service itself, not through the app, so the new page only learns of it from the
  // device.
  await (await device.vpnService()).stop();
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect([await runs(), await wantsTunnel()]).toEqual(["nothing", false]);
});

test("the profile that ran runs again if another one has ended its tunnel", async () => {
  // With both faults on, the reload to Work is refused and a fresh start fails too, which ends
  // Home's tunnel.
  const turnFaults = (isOn: boolean) => {
    for (const name of ["reload-refused", "start-createService"]) device.scenarios.turn(name, isOn);
  };
  turnFaults(true);
  // Lifts the faults as soon as the tunnel is down, so that the attempt to bring Home back can
  // succeed. Lifted earlier, Work might run; left on, Home couldn't.
  its.app.listen(connectionNotifierProvider, (_, { value }) => value?.name === "disconnected" && turnFaults(false));
  await pick("Work");
  await expect.poll(() => its.dialogs).toHaveLength(1);
  await expect.poll(runs).toBe("Home");
  expect(await active()).toBe("Home");
});

test("changes reach the tunnel while the app is out of sight", async () => {
  const end = followAppLifecycle(its.app);
  device.switches.turn({ lifecycle: "paused" });
  // Waits until the app has reacted to being left; a change made sooner might still travel the way
  // used in the foreground.
  await expect.poll(() => its.calls).toContain("Close");
  await pick("Work");
  await expect.poll(runs).toBe("Work");
  await turnMode("proxy");
  await expect.poll(isTun).toBe(false);
  await turnKillSwitch(true);
  await expect.poll(hasKillSwitch).toBe(true);
  // The mode is still proxy here: the kill switch alone brings the tunnel back.
  await expect.poll(isTun).toBe(true);
  end();
});

test("an update that began before the app was left comes to its end", async () => {
  // Port 0 lets the system choose a free one, which is read back for the link below.
  const server = createServer((_, response) => response.end("trojan://s@a.example:443#A")).listen(0, "127.0.0.1");
  onTestFinished(() => void server.close());
  const end = followAppLifecycle(its.app);
  await (await profiles()).setAsActive(ids.Home ?? "");
  const link = `http://127.0.0.1:${(server.address() as AddressInfo).port}/`;
  // Keeps the download open so that the app is left in the middle of it.
  its.hold("FetchUrl");
  const updating = (await profiles()).upsertRemote(link, { activate: true });
  await expect.poll(() => its.calls).toContain("FetchUrl");
  device.switches.turn({ lifecycle: "paused" });
  its.hold("");
  expect(await updating).toMatchObject({ ok: true });
  await expect.poll(runs).toBe("Remote Profile");
  end();
});

test("the device's notes are true once it takes them, and a page that is loaded then reloads nothing", async () => {
  const { preferences } = its.app.read(platformProvider);
  const { write } = preferences;
  // Fails only for keys that begin with running_, so the option itself is stored and the tunnel
  // changes while the note about it is refused.
  const refusing = vi.spyOn(preferences, "write").mockImplementation(async (area, key, value) => {
    if (key.startsWith("running_")) throw new Error("disk full");
    return write(area, key, value);
  });
  await turnKillSwitch(true);
  await expect.poll(hasKillSwitch).toBe(true);
  refusing.mockRestore();
  const noted = async () => JSON.parse(String((await preferences.load("protected")).running_options));
  // No further change is made after the writes work again, so the note has to be caught up by
  // itself until it equals what the service runs with.
  await expect.poll(noted).toEqual((await device.vpnService()).settingsOf("background"));
  await load();
  await expect.poll(() => its.status?.name).toBe("connected");
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(its.calls).not.toContain("HotReload");
});

test("a deleted profile takes its tunnel along, unless it can't be deleted", async () => {
  const profile = valueOrThrow(await (await profiles()).getById(ids.Home ?? "")) as ProfileEntity;
  const notifier = its.app.read(profilesNotifierProvider.notifier);
  // Only the first deletion fails; the second reaches the real repository. After the failure, both
  // the tunnel and the stored wish for it must be untouched.
  vi.spyOn(await profiles(), "deleteById").mockResolvedValueOnce(failure(new ProfileUnexpectedFailure("disk full")));
  await notifier.deleteProfile(profile);
  expect([await runs(), await wantsTunnel()]).toEqual(["Home", true]);
  await notifier.deleteProfile(profile);
  // Read at once, without polling: deleteProfile is expected to resolve only when the tunnel has
  // ended.
  expect([await runs(), await wantsTunnel(), its.status?.name]).toEqual(["nothing", false, "disconnected"]);
});
