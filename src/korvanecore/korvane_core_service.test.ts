import { Code } from "@connectrpc/connect";
import { finalize, firstValueFrom, lastValueFrom, take, toArray } from "rxjs";
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { createDevice } from "../../host/device/create_device.ts";
import { stub } from "../../testing/stub.ts";
import { logRing } from "../core/logger/log_ring.ts";
import { platformProvider } from "../core/platform/platform_provider.ts";
import { ProviderContainer } from "../core/state/container.ts";
import { success } from "../core/utils/result.ts";
import { SingboxConfigOption } from "../singbox/model/singbox_config_option.ts";
import type { OutboundGroupList } from "./generated/kcore/outbounds_pb.ts";
import { korvaneCoreServiceProvider } from "./korvane_core_service_provider.ts";

const device = createDevice();
const { scenarios } = device;
scenarios.speed = 100;
const platform = device.connect();
const { workingDir } = await platform.files.directories();
const container = new ProviderContainer({
  overrides: [stub(platformProvider, () => platform)],
});
const core = container.read(korvaneCoreServiceProvider);

async function start(name: string) {
  const path = `${workingDir}/${name}.json`;
  const outbounds = [{ type: "trojan", tag: `${name} § 1`, server: "192.0.2.1", server_port: 443 }];
  await platform.files.write(path, new TextEncoder().encode(JSON.stringify({ outbounds })));
  expect(await core.start(path, name, true)).toEqual(success());
}

beforeAll(() => core.setup());
beforeEach(() => logRing.clear());
afterEach(async () => {
  vi.restoreAllMocks();
  for (const name of scenarios.active.value) scenarios.turn(name, false);
  await core.stop();
});
afterAll(async () => {
  container.dispose();
  await device.close();
});

/** The calls that go to the cores from now on, by name and without greetings. */
function watchCalls() {
  const request = vi.spyOn(platform.network, "request");
  return () => request.mock.calls.map(([{ url }]) => url.split("/").at(-1)).filter((name) => name !== "Greet");
}

test("options that one core refuses are not applied", async () => {
  const options = (level: string) => new SingboxConfigOption({ "log-level": level });
  const service = await device.vpnService();
  expect(await core.changeOptions(options("info"))).toEqual(success()); // the background core does not run
  await start("Home");
  await expect.poll(() => logRing.view("core", "INFO", "the VPN service is started")).toHaveLength(1);
  expect(await core.changeOptions(options("debug"))).toEqual(success());
  expect(service.settingsOf("background")).toEqual({ "log-level": "debug" });
  scenarios.turn("settings-refused");
  const calls = watchCalls();
  const result = await core.changeOptions(options("error"));
  expect(result.ok || result.failure).toMatch(/^INVALID_SETTINGS ./);
  expect(calls()).toEqual(["ChangeKorvaneSettings"]);
});

test("options reach the tunnel while the app is out of sight, and the front core when the app returns", async () => {
  const options = (level: string) => new SingboxConfigOption({ "log-level": level });
  const service = await device.vpnService();
  const levels = () => [service.settingsOf("front")["log-level"], service.settingsOf("background")["log-level"]];
  await core.changeOptions(options("info"));
  await start("Home");
  await core.closeFront();
  expect(await core.ensureSetUp()).toEqual(success());
  expect(await core.changeOptions(options("debug"))).toEqual(success());
  expect(levels()).toEqual(["info", "debug"]);

  const opening = core.setup();
  expect(await core.changeOptions(options("error"))).toEqual(success());
  await opening;
  expect(levels()).toEqual(["error", "error"]);

  await core.closeFront();
  await core.changeOptions(options("warn"));
  scenarios.turn("settings-refused");
  expect(await core.setup()).toEqual(success());
  expect(levels()).toEqual(["error", "warn"]);
});

test("each of two profiles is checked by its own options", async () => {
  const calls = watchCalls();
  const check = (name: string) =>
    core.validateConfigByPath(`${workingDir}/${name}.json`, `${workingDir}/missing`, "", {
      options: new SingboxConfigOption({ name }),
    });
  const [first, second] = await Promise.all([check("one"), check("two")]);
  expect([first.ok, second.ok]).toEqual([false, false]);
  expect(calls()).toEqual(["ChangeKorvaneSettings", "Parse", "ChangeKorvaneSettings", "Parse"]);
});

test("a selection is refused with the core's words, or given up after a second", async () => {
  await start("Home");
  expect(await core.selectOutbound("select", "Home § 1")).toEqual(success());
  const refused = await core.selectOutbound("select", "nobody");
  expect(refused.ok || refused.failure).toMatch(/^FAILED ./);
  scenarios.turn("select-late");
  scenarios.speed = 1;
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const late = expect(core.selectOutbound("select", "Home § 1")).rejects.toMatchObject({ code: Code.DeadlineExceeded });
  await vi.advanceTimersByTimeAsync(1000);
  await late;
  vi.useRealTimers();
  scenarios.speed = 100;
});

const proxies = ({ items }: OutboundGroupList) =>
  items[0]?.items.filter(({ isGroup }) => !isGroup).map(({ tag }) => tag);

test("a new run never begins with the proxies of the last one", async () => {
  const lists = (count: number) => lastValueFrom(core.watchActiveGroups().pipe(take(count), toArray()));
  await start("Home");
  expect((await lists(2)).map(proxies)).toEqual([undefined, ["Home § 1"]]);
  expect((await lists(1)).map(proxies)).toEqual([["Home § 1"]]);
  await core.stop();
  await start("Work");
  expect((await lists(2)).map(proxies)).toEqual([undefined, ["Work § 1"]]);
});

test("a stream fails once when the core is killed, and its call ends with the listener", async () => {
  const { request } = platform.network;
  const ended = vi.fn();
  vi.spyOn(platform.network, "request").mockImplementation((...args) => request(...args).pipe(finalize(ended)));
  await start("Home");
  ended.mockClear();
  await firstValueFrom(core.watchStats());
  expect(ended).toHaveBeenCalledTimes(1);

  scenarios.turn("killed");
  const events: string[] = [];
  await core.reload(`${workingDir}/Home.json`, "Home", true);
  await new Promise<void>((resolve) => {
    core.watchStats().subscribe({
      error: (error) => {
        events.push(Code[error.code] ?? "");
        resolve();
      },
      complete: () => resolve(),
    });
  });
  expect(events).toEqual(["Unavailable"]);
});

test.each([1970, 2080])("a tunnel that was started when the clock said %i is found once it is right", async (year) => {
  vi.useFakeTimers({ toFake: ["Date"], now: Date.UTC(year, 0) });
  const tv = createDevice();
  const loadPage = async () => {
    const page = new ProviderContainer({ overrides: [stub(platformProvider, () => tv.connect())] });
    const core = page.read(korvaneCoreServiceProvider);
    expect(await core.setup()).toEqual(success());
    return core;
  };
  const { coreInterface } = await loadPage();
  expect(await coreInterface.startService("", "", () => false)).toBe(true);
  vi.useRealTimers();
  expect(await (await loadPage()).clearUsedMarks()).toEqual(success());
  await tv.close();
});

test("before the first set-up, the background core's streams end or fail at once", () => {
  const fresh = new ProviderContainer({
    overrides: [stub(platformProvider, () => platform)],
  }).read(korvaneCoreServiceProvider);
  const events = vi.fn();
  fresh.watchGroups().subscribe({ next: events, complete: events });
  expect(events).toHaveBeenCalledTimes(1);
  expect(() => fresh.watchStats()).toThrow("the core is not set up yet");
  fresh.dispose();
});
