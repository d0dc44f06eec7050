import { create } from "@bufbuild/protobuf";
import { Subject } from "rxjs";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { startForTest } from "../../../core/start_up/start_for_test.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { type Result, success } from "../../../core/utils/result.ts";
import { coreRestartSignalProvider } from "../../../korvanecore/core_restart_signal.ts";
import { type OutboundGroupList, OutboundGroupListSchema } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { serviceRunningProvider } from "../../connection/notifier/service_running.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { proxiesSortNotifierProvider } from "../data/proxy_list_preferences.ts";
import { proxyRepositoryProvider } from "../data/proxy_repository.ts";
import { mainOutboundsNotifierProvider } from "./main_outbounds_notifier.ts";
import { proxiesOverviewNotifierProvider } from "./proxies_overview_notifier.ts";
import { runningProxiesProvider } from "./running_proxies.ts";

let device: DevelopmentDevice;
let app: ProviderContainer;
let lists: Subject<Result<OutboundGroupList, never>>;
const core = { selectProxy: vi.fn(async () => success()), uploadTest: vi.fn(async () => success()) };

beforeEach(async () => {
  device = createDevice();
  lists = new Subject();
  const repository = { ...core, watchProxies: () => lists, watchActiveProxies: () => lists };
  app = await startForTest(device.connect(), [
    serviceRunningProvider.overrideWith(() => ({ build: () => true })),
    proxyRepositoryProvider.overrideWith(() => ({ build: () => repository })),
  ]);
  vi.clearAllMocks();
});
afterEach(() => device.close());

type Delays = Readonly<Record<string, number>>;

/** Groups by their tags, each with the delays of its members. */
const send = (groups: Readonly<Record<string, Delays>>, selected = "") =>
  lists.next(
    success(
      create(OutboundGroupListSchema, {
        items: Object.entries(groups).map(([tag, delays]) => ({
          tag,
          selected,
          selectable: tag !== "auto",
          items: Object.entries(delays).map(([tag, delay]) => ({ tag, sortDelay: delay, urlTestDelay: delay })),
        })),
      }),
    ),
  );

test("the page shows one group, sorted, and lets a row that was tapped stay under the finger", async () => {
  app.listen(proxiesOverviewNotifierProvider, () => {});
  const notifier = app.read(proxiesOverviewNotifierProvider.notifier);
  const shown = () => {
    const { value, kind } = app.read(proxiesOverviewNotifierProvider);
    return kind === "data" ? `${value?.tag}: ${value?.items.map(({ tag }) => tag).join(" ")}` : kind;
  };
  expect(shown()).toBe("loading");
  send({ main: { a: 30, b: 20, c: 10 }, auto: {}, "x§rule-1": { d: 1 } });
  expect([shown(), notifier.groups.length]).toEqual(["main: c b a", 2]);

  await notifier.changeProxy("main", "a");
  send({ main: { a: 1, b: 20, c: 10, e: 5 }, "x§rule-1": { d: 1 } }, "a");
  expect(shown()).toBe("main: e c a b");
  app.read(coreRestartSignalProvider.notifier).raise();
  expect(shown()).toBe("main: e c a b");

  notifier.showGroup("x§rule-1");
  expect(shown()).toBe("x§rule-1: d");
  app.listen(runningProxiesProvider, () => {});
  send({ main: { a: 1, b: 20 }, "x§rule-1": { d: 1 } }, "a");
  expect([...app.read(runningProxiesProvider).keys()]).toEqual(["a", "b"]);
  send({ main: { a: 1, b: 20 } }, "a");
  expect(shown()).toBe("main: a b");

  await app.read(proxiesSortNotifierProvider.notifier).update("name");
  expect(shown()).toBe("loading");
});

test("a batch of speed tests takes the fastest proxies, one after another", async () => {
  app.listen(proxiesOverviewNotifierProvider, () => {});
  const notifier = app.read(proxiesOverviewNotifierProvider.notifier);
  send({ main: { a: 30, b: 20, c: 10 } });
  await notifier.speedTestAll();
  await app.read(ConfigOptions.uploadTestLimit.notifier).update(2);
  await app.read(ConfigOptions.uploadTestSize.notifier).update(99);
  await notifier.speedTestAll();
  const megabyte = 2 ** 20;
  expect(core.uploadTest.mock.calls).toEqual([
    ["main", megabyte],
    ["c", 50 * megabyte],
    ["b", 50 * megabyte],
  ]);
});

test("a goal chosen without a connection moves the main group with the first list of the next one", async () => {
  app.listen(mainOutboundsNotifierProvider, () => {});
  await app.read(mainOutboundsNotifierProvider.notifier).chooseAutoMode("gaming");
  expect(core.selectProxy).not.toHaveBeenCalled();
  send({ main: { a: 30 } }, "a");
  await expect.poll(() => core.selectProxy).toHaveBeenCalledExactlyOnceWith("main", "balance");
  expect(app.read(Preferences.autoModeSelectPending)).toBe(false);
});

test("the user feels the proxy in use begin and cease to answer", async () => {
  app.listen(mainOutboundsNotifierProvider, () => {});
  for (const delay of [0, 120, 130, 65_535]) send({ main: { a: delay } });
  await expect.poll(() => device.recorded.haptics).toEqual(["heavy", "medium", "heavy"]);
});
