import { BehaviorSubject } from "rxjs";
import { afterEach, expect, onTestFinished, test, vi } from "vitest";
import type { ScenarioName } from "../../../../host/core/scenarios.ts";
import { createDevice } from "../../../../host/device/create_device.ts";
import { ConnectionForTest } from "../../../../testing/connection_for_test.ts";
import { stub } from "../../../../testing/stub.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { ProviderContainer } from "../../../core/state/container.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";
import { appLifecycleProvider } from "../../../core/utils/device/app_lifecycle.ts";
import type { ChainStatus } from "../../../singbox/model/chain_status.ts";
import { profileRepositoryProvider } from "../../profile/data/profile_repository.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { configOptionNotifierProvider } from "../../settings/notifier/config_option_notifier.ts";
import { homeWidgetSnapshotProvider } from "./home_widget_snapshot.ts";
import { homeWidgetSyncProvider } from "./home_widget_sync.ts";

afterEach(() => void vi.useRealTimers());

test("the widget is told how the connection is doing, and nothing that doesn't hold", async () => {
  const device = createDevice();
  device.scenarios.speed = 50;
  const its = new ConnectionForTest(device.connect());
  await its.load();
  const { app } = its;
  await app.read(profileRepositoryProvider.future);
  const id = await its.addProfile("Berlin");
  await app.read(ConfigOptions.extraSecurityMode.notifier).update("warp");
  await app.read(ConfigOptions.chainStatus.notifier).update("extraSecurity");
  its.answer = () => true;
  app.listen(homeWidgetSyncProvider, () => {});
  const shown = () => JSON.parse(device.recorded.widgetUpdates.at(-1) ?? "{}");

  const atRest = { status: "off", profileId: id, profiles: [{ id, name: "Berlin" }], chainState: "off" };
  await expect.poll(shown).toMatchObject(atRest);
  expect(Object.keys(shown())).toEqual(
    "status statusText profile profileId profiles toggles chain chainName chainText chainState l".split(" "),
  );
  await its.tap();
  await expect.poll(shown).toMatchObject({
    status: "on",
    ping: expect.any(Number),
    toggles: { extra: true, unblocker: false },
    proxy: "Berlin",
    group: "Fastest",
    flag: expect.stringMatching(/^\p{RI}{2}$/u),
    chainText: "Extra security · WARP",
    chainIp: expect.stringContaining("*"),
    chainState: "on",
    l: { g_balance: "Spread", a_killswitch: "Kill switch", c_save: "Save" },
  });
  await its.tap();
  await expect.poll(shown).toMatchObject(atRest);
  expect(shown()).not.toHaveProperty("proxy");
  app.dispose();
  await device.close();
});

/** Connects with a profile, and gives what the widget would be told at any later time. */
async function connectWith(scenario: ScenarioName | undefined, headers = "", chain: ChainStatus = "off") {
  const device = createDevice();
  device.scenarios.speed = 50;
  if (scenario) device.scenarios.turn(scenario);
  const its = new ConnectionForTest(device.connect());
  onTestFinished(async () => {
    its.app.dispose();
    await device.close();
  });
  await its.load();
  await its.addProfile("Berlin", headers);
  await its.app.read(ConfigOptions.chainStatus.notifier).update(chain);
  its.answer = () => true;
  await its.tap();
  return { device, its, shown: () => JSON.parse(its.app.read(homeWidgetSnapshotProvider) ?? "{}") };
}

const profileHop = "#extra-security: warp";

test.each<[ScenarioName, string, object]>([
  ["no-answer", "", { status: "error", statusText: "Connection failed" }],
  ["hop-failed", profileHop, { status: "error", statusText: "Extra security couldn’t connect", chainState: "failed" }],
  [
    "hop-slow",
    profileHop,
    { status: "waiting", statusText: "Extra security is connecting…", chainText: "Extra security · WARP" },
  ],
])("under %s the widget does not say that all is well", async (scenario, headers, expected) => {
  const { shown } = await connectWith(scenario, headers);
  await expect.poll(shown).toMatchObject(expected);
});

test("the hop that runs is shown in place of one that was refused, also when the page is loaded again", async () => {
  const { device, its, shown } = await connectWith(undefined, "", "unblocker");
  const running = { status: "on", chainText: "Unblocker · Psiphon", chainState: "on", toggles: { extra: true } };
  device.scenarios.turn("settings-refused");
  await its.app.read(ConfigOptions.chainStatus.notifier).update("extraSecurity");
  its.app.listen(configOptionNotifierProvider, () => {});
  await expect.poll(() => its.dialogs.at(-1)).toMatchObject({ message: expect.stringContaining("refused") });
  await expect.poll(shown).toMatchObject(running);
  await its.load();
  await expect.poll(shown).toMatchObject(running);
});

test("the newest state goes out at a measured pace, at once when the app is left, and again when it got lost", async () => {
  vi.useFakeTimers();
  class Text extends Notifier<string> {
    build = () => "a";
    show(text: string) {
      this.state = text;
    }
  }
  const text = notifierProvider(() => new Text());
  const invoke = vi.fn(async (..._: unknown[]) => null);
  const lifecycle = new BehaviorSubject("resumed");
  const app = new ProviderContainer({
    overrides: [
      stub(homeWidgetSnapshotProvider, (ref) => ref.watch(text)),
      stub(appLifecycleProvider, () => lifecycle),
      stub(platformProvider, () => ({ channels: { invoke } })),
    ],
  });
  const show = (next: string) => app.read(text.notifier).show(next);
  const pass = async (milliseconds: number) => {
    await vi.advanceTimersByTimeAsync(milliseconds);
    return invoke.mock.calls.splice(0).map(([, , snapshot]) => snapshot);
  };
  const leave = () => {
    lifecycle.next("resumed");
    lifecycle.next("hidden");
  };

  app.listen(homeWidgetSyncProvider, () => {});
  expect(await pass(100)).toEqual(["a"]);
  show("b");
  await pass(100);
  show("c");
  expect(await pass(499)).toEqual([]);
  expect(await pass(1)).toEqual(["c"]);

  invoke.mockRejectedValueOnce(new Error("no widget"));
  show("d");
  leave();
  expect(await pass(0)).toEqual(["d"]);
  leave();
  expect(await pass(0)).toEqual(["d"]);
  leave();
  expect(await pass(5000)).toEqual([]);
});
