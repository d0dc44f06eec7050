import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import type { ScenarioName } from "../../../../host/core/scenarios.ts";
import { createDevice } from "../../../../host/device/create_device.ts";
import { ConnectionForTest } from "../../../../testing/connection_for_test.ts";
import { ConfigOptions } from "../data/config_options.ts";
import { configOptionNotifierProvider } from "./config_option_notifier.ts";

const device = createDevice();
device.scenarios.speed = 100;
const its = new ConnectionForTest(device.connect());

beforeAll(async () => {
  await its.load();
  its.app.listen(configOptionNotifierProvider, () => {});
  await its.addProfile("Home");
});
beforeEach(async () => {
  if (its.status?.name === "disconnected") await its.tap();
  await vi.waitFor(() => expect(its.status?.name).toBe("connected"), 10_000);
  await new Promise((resolve) => setTimeout(resolve, 200)); // the look at the start is over
  its.calls = [];
  its.statuses = [];
  its.dialogs = [];
});
afterEach(() => {
  for (const name of device.scenarios.active.value) device.scenarios.turn(name, false);
});
afterAll(async () => {
  its.app.dispose();
  await device.close();
});

const running = async () => (await device.vpnService()).settingsOf("background");
const commands = () => its.calls.filter((call) => ["start", "stop", "Start", "HotReload", "Restart"].includes(call));

test("options that change together reach the running tunnel with one reload", async () => {
  const { blockQuic, mixedPort } = ConfigOptions;
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  await its.app.read(blockQuic.notifier).update(false);
  vi.advanceTimersByTime(90);
  await its.app.read(mixedPort.notifier).update(12_399);
  vi.advanceTimersByTime(100);
  vi.useRealTimers();
  await expect.poll(running).toMatchObject({ "block-quic": false, "mixed-port": 12_399 });
  await expect.poll(() => its.statuses.at(-1)).toBe("connected");
  expect(commands()).toEqual(["HotReload"]);
});

test("what is changed while the tunnel starts is in force once it runs, also when it ran so before", async () => {
  const { ipv6Mode } = ConfigOptions;
  await its.tap();
  await its.app.read(ipv6Mode.notifier).update("preferIPv6");
  its.hold("Start");
  const starting = its.tap();
  await expect.poll(() => its.calls).toContain("Start");
  await its.app.read(ipv6Mode.notifier).update("ipv4Only");
  its.hold("");
  await starting;
  await expect.poll(running).toMatchObject({ "ipv6-mode": "ipv4_only" });
});

test.each<[ScenarioName[], string]>([
  [["settings-refused"], "connected"],
  [["background-settings-refused"], "connected"],
  [["reload-refused", "restart-refused"], "connected"],
  [["reload-refused", "start-startFailed"], "disconnected"],
])(
  "a kill switch that the tunnel never took goes off again, and the user is told once: %s",
  async (scenarios, status) => {
    const { killSwitch } = ConfigOptions;
    for (const name of scenarios) device.scenarios.turn(name);
    await its.app.read(killSwitch.notifier).update(true);
    await expect.poll(() => its.app.read(killSwitch)).toBe(false);
    await expect.poll(() => its.dialogs).toHaveLength(1);
    await new Promise((resolve) => setTimeout(resolve, 300));
    expect(its.dialogs).toHaveLength(1);
    await expect.poll(() => its.status?.name).toBe(status);
  },
);

test("an option that is taken back during its reload does not stay in force", async () => {
  const { blockQuic } = ConfigOptions;
  const before = its.app.read(blockQuic);
  its.hold("HotReload");
  await its.app.read(blockQuic.notifier).update(!before);
  await expect.poll(commands).toEqual(["HotReload"]);
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  await its.app.read(blockQuic.notifier).update(before);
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
  vi.useFakeTimers({ shouldAdvanceTime: true, toFake: ["setTimeout", "clearTimeout", "setInterval", "clearInterval"] });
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
  vi.useFakeTimers({ shouldAdvanceTime: true, toFake: ["setTimeout", "clearTimeout", "setInterval", "clearInterval"] });
  await its.app.read(ConfigOptions.serviceMode.notifier).update("tun");
  await vi.waitUntil(() => vi.advanceTimersByTimeAsync(1000).then(() => its.status?.name === "notResponding"), 10_000);
  await vi.advanceTimersByTimeAsync(1000);
  vi.useRealTimers();
  await expect.poll(() => its.dialogs).toMatchObject([{ message: "managed core stop timed out after 12s" }]);
  device.scenarios.turn("stop-hangs", false);
  await expect.poll(() => its.status?.name).toBe("connected");
  expect(commands()).toEqual(["stop", "start", "Start"]);
  expect(await running()).toMatchObject({ "enable-tun": true });
});
