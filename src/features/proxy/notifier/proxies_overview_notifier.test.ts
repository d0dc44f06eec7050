/*
 * Runs the two notifiers of the proxies feature in a real provider container, with the repository
 * and the running state replaced by stubs. Tests push lists through one subject, which feeds both
 * the page's stream and that of the groups in use, and flip the running state through another.
 * What comes back is read from the providers, from the mock calls of the core and from the
 * recorded toasts, speed tests and haptics. The setup builds all of this anew for each test, so no
 * state carries over.
 */
import { create } from "@bufbuild/protobuf";
import { BehaviorSubject, EMPTY, type Observable, of, Subject } from "rxjs";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { stub } from "../../../../testing/stub.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { type AnyProvider, asyncProvider } from "../../../core/state/provider.ts";
import { failure, type Result, success } from "../../../core/utils/result.ts";
import { coreRestartSignalProvider } from "../../../korvanecore/core_restart_signal.ts";
import { type OutboundGroupList, OutboundGroupListSchema } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import type { DefaultProxy } from "../../../singbox/model/default_proxy.ts";
import { serviceRunningProvider } from "../../connection/notifier/service_running.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { proxiesSortNotifierProvider } from "../data/proxy_list_preferences.ts";
import { proxyRepositoryProvider } from "../data/proxy_repository.ts";
import { mainOutboundsNotifierProvider } from "./main_outbounds_notifier.ts";
import { proxiesOverviewNotifierProvider } from "./proxies_overview_notifier.ts";
import { runningProxiesProvider } from "./running_proxies.ts";

let device: DevelopmentDevice;
let app: ProviderContainer;
let lists: Subject<Result<OutboundGroupList, string>>;
let running: BehaviorSubject<boolean>;
let toasts: string[];
/** The speed tests that the core was asked for. */
let speedTests: string[];
/**
 * Records the size in units of 2^20 bytes, so a download of 5,242,880 bytes for main becomes "main
 * down 5".
 */
const speedTest = (direction: string) => async (tag: string, size: number) => {
  speedTests.push(`${tag} ${direction} ${size / 2 ** 20}`);
  return success();
};
/**
 * The functions given to vi.fn are what a reset brings back, so an answer that one test sets does
 * not reach the next.
 */
const core = {
  watch: vi.fn((): Observable<Result<OutboundGroupList, string>> => lists),
  selectProxy: vi.fn(async (): Promise<Result<void, string>> => success()),
  uploadTest: vi.fn(speedTest("up")),
  downloadTest: vi.fn(speedTest("down")),
};

beforeEach(async () => {
  device = createDevice();
  lists = new Subject();
  // A BehaviorSubject hands its value to each new subscriber, so the service counts as running
  // without a further step.
  running = new BehaviorSubject(true);
  toasts = [];
  speedTests = [];
  const runningProvider = asyncProvider(() => running);
  // Both watch methods are the same mock, so a list that is sent reaches the page and the groups
  // in use alike.
  const repository = { ...core, watchProxies: core.watch, watchActiveProxies: core.watch };
  app = await startForTest(device.connect(), [
    stub(serviceRunningProvider, (ref) => ref.watch(runningProvider).value),
    stub(proxyRepositoryProvider, () => repository),
  ]);
  app.read(inAppNotificationControllerProvider).toasts.subscribe(({ message }) => toasts.push(message));
  // Comes after the start, so calls made while the app was starting do not count in a test.
  vi.resetAllMocks();
});
afterEach(() => {
  vi.useRealTimers();
  app.dispose();
  return device.close();
});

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
  // The delays 10, 20 and 30 give the order c b a. The group "auto" is not selectable, which
  // leaves two groups to show.
  send({ main: { a: 30, b: 20, c: 10 }, auto: {}, "x§rule-1": { d: 1 } });
  expect([shown(), notifier.groups.length]).toEqual(["main: c b a", 2]);

  const change = notifier.changeProxy("main", "a");
  // With a delay of 1, a would move to the top, but its request is pending and holds it at index
  // 2.
  send({ main: { a: 1, b: 20, c: 10 } }); // before the core has answered
  expect(shown()).toBe("main: c b a");
  await change;
  // Sorted by delay this is a e c b. As a is now the selected member, it is put back at index 2,
  // which gives e c a b.
  send({ main: { a: 1, b: 20, c: 10, e: 5 }, "x§rule-1": { d: 1 } }, "a");
  expect(shown()).toBe("main: e c a b");
  // A restart signal alone keeps the last list and the held row, so the page does not fall back to
  // loading.
  app.read(coreRestartSignalProvider.notifier).raise();
  expect(shown()).toBe("main: e c a b");

  notifier.showGroup("x§rule-1");
  expect(shown()).toBe("x§rule-1: d");
  // The running proxies come from the main group even while the page shows another one.
  app.listen(runningProxiesProvider, () => {});
  send({ main: { a: 1, b: 20 }, "x§rule-1": { d: 1 } }, "a");
  expect([...app.read(runningProxiesProvider).keys()]).toEqual(["a", "b"]);
  // The shown rule group is gone, so the page returns to the main group. Showing the other group
  // had released the held row, so a now stands first.
  send({ main: { a: 1, b: 20 } }, "a");
  expect(shown()).toBe("main: a b");

  // Not awaited at first, to see that a new sort order drops the old list at once.
  const stored = app.read(proxiesSortNotifierProvider.notifier).update("name");
  expect(shown()).toBe("loading"); // the page doesn't wait for the disk
  await stored;
});

test("a proxy is shown as selected once the core has taken it, and not when it has refused", async () => {
  app.listen(proxiesOverviewNotifierProvider, () => {});
  const notifier = app.read(proxiesOverviewNotifierProvider.notifier);
  const selected = () => notifier.state.value?.selected;
  send({ main: { a: 30, b: 20 } }, "a");
  core.selectProxy.mockResolvedValueOnce(failure("refused"));
  await notifier.changeProxy("main", "b");
  expect([selected(), toasts]).toEqual(["a", ["Couldn’t switch to this proxy. Try again."]]);
  // No list follows this call, so the new selection can only come from changeProxy itself.
  await notifier.changeProxy("main", "b");
  expect(selected()).toBe("b");
});

const list = success(create(OutboundGroupListSchema));
/**
 * The waits in seconds between two openings of the stream: they double up to 30. They add up to
 * 90, which is the time that the test lets pass.
 */
const backingOff = [2, 4, 8, 16, 30, 30];
test.each([
  ["in use", "the remembered list and a failure", of(list, failure("cut")), backingOff],
  ["of the page", "nothing", EMPTY, backingOff],
  ["of the page", "one list", of(list), [2, 2, 2, 2, 2, 2]],
])("the groups %s stop loading when their stream ends after %s, and ask again in time", (groups, _, stream, waits) => {
  // The fake clock also drives performance.now, so the openings are measured in simulated time.
  vi.useFakeTimers();
  const opened: number[] = [];
  core.watch.mockImplementation(() => {
    opened.push(performance.now() / 1000);
    return stream;
  });
  const provider: AnyProvider = groups === "in use" ? mainOutboundsNotifierProvider : proxiesOverviewNotifierProvider;
  app.listen(provider, () => {});
  // Even the empty stream has to give data at once, which for the page is null.
  expect(app.read(provider).kind).toBe("data");
  vi.advanceTimersByTime(90_000);
  // Leaves out the first opening; after the slice, the same index in opened is the opening before.
  expect(opened.slice(1, 7).map((time, index) => time - (opened[index] ?? 0))).toEqual(waits);
});

// Limits of 20 and 0 do not narrow three proxies, so the group is tested by its own tag. A limit
// of 2 takes c and b, the fastest first, and a size of 99 comes out as 50.
test.each([
  ["upload", 20, 1, "main up 1"],
  ["download", 0, 5, "main down 5"],
  ["both", 2, 99, "c down 50, c up 50, b down 50, b up 50"],
] as const)("speed tests of %s, for the %i fastest with %i MB: %s", async (direction, limit, size, tests) => {
  app.listen(proxiesOverviewNotifierProvider, () => {});
  send({ main: { a: 30, b: 20, c: 10 } });
  await app.read(ConfigOptions.speedTestDirection.notifier).update(direction);
  await app.read(ConfigOptions.uploadTestLimit.notifier).update(limit);
  await app.read(ConfigOptions.uploadTestSize.notifier).update(size);
  await app.read(proxiesOverviewNotifierProvider.notifier).speedTestAll();
  expect(speedTests.join(", ")).toBe(tests);
});

test("a batch of speed tests ends with the tunnel that it began in", async () => {
  app.listen(proxiesOverviewNotifierProvider, () => {});
  const notifier = app.read(proxiesOverviewNotifierProvider.notifier);
  send({ main: { a: 30, b: 20, c: 10 } });
  await app.read(ConfigOptions.speedTestDirection.notifier).update("both");
  await app.read(ConfigOptions.uploadTestLimit.notifier).update(2);
  // The tunnel stops and starts again during the first download. The service runs afterwards, yet
  // the batch belongs to the ended run, so neither an upload nor a second download may follow.
  core.downloadTest.mockImplementationOnce(async () => {
    running.next(false);
    running.next(true);
    return success();
  });
  await notifier.speedTestAll();
  expect([core.downloadTest.mock.calls.length, speedTests]).toEqual([1, []]);
});

const choose = (goal: DefaultProxy) => app.read(mainOutboundsNotifierProvider.notifier).chooseAutoMode(goal);
const goal = () => app.read(ConfigOptions.defaultProxy.notifier);
test.each<[change: string, act: () => Promise<unknown>, target: string]>([
  ["chosen", () => choose("gaming"), "balance"],
  ["chosen again", () => choose("stable"), "balance"],
  ["imported", () => goal().update("gaming"), "balance"],
  ["reset", () => goal().reset(), "lowest"],
])("a goal that is %s ends the user's own pick, at once or with the next connection", async (_, act, target) => {
  app.listen(mainOutboundsNotifierProvider, () => {});
  const isDone = async () => {
    await expect.poll(() => core.selectProxy).toHaveBeenCalledExactlyOnceWith("main", target);
    await expect.poll(() => app.read(Preferences.autoModeSelectPending)).toBe(false);
    // Clears the calls but keeps the resolved value, so the second half of the test still gets a
    // success.
    core.selectProxy.mockClear();
  };
  core.selectProxy.mockResolvedValue(success());
  const pick = async () => {
    await goal().update("stable");
    // The main group already has the target of "stable" selected, so this list settles the pending
    // goal. The next one shows the member a as if picked by hand.
    send({ main: { a: 30 } }, "balance");
    await expect.poll(() => app.read(Preferences.autoModeSelectPending)).toBe(false);
    send({ main: { a: 30 } }, "a");
  };
  await pick();
  await act();
  await isDone();

  await pick();
  // Without a running core the list is empty and there is no main group to move, so the goal has
  // to wait for the next connection.
  running.next(false);
  await act();
  expect(core.selectProxy).not.toHaveBeenCalled();
  running.next(true);
  send({ main: { a: 30 } }, "a");
  await isDone();
});

test("a goal that the core refuses is tried once with each subscription, until the user picks by hand", async () => {
  app.listen(mainOutboundsNotifierProvider, () => {});
  app.listen(proxiesOverviewNotifierProvider, () => {});
  const page = app.read(proxiesOverviewNotifierProvider.notifier);
  const isPending = () => app.read(Preferences.autoModeSelectPending);
  const sendList = () => send({ main: { a: 30 }, "x§rule-1": { a: 30 } }, "lowest");
  sendList();
  core.selectProxy.mockResolvedValue(failure("refused"));
  await app.read(mainOutboundsNotifierProvider.notifier).chooseAutoMode("gaming");
  // A second list in the same subscription must not make the core be asked again.
  sendList();
  expect([core.selectProxy.mock.calls.length, isPending()]).toEqual([1, true]);
  // The restart opens a new subscription, which allows one more try: the first list uses it and
  // the second does not.
  app.read(coreRestartSignalProvider.notifier).raise();
  sendList();
  sendList();
  expect(core.selectProxy).toHaveBeenCalledTimes(2);

  core.selectProxy.mockResolvedValue(success());
  // A pick in a rule group leaves the goal of the main group pending; only the pick in the main
  // group below ends it.
  await page.changeProxy("x§rule-1", "a");
  expect(isPending()).toBe(true);
  await page.changeProxy("main", "a");
  expect(isPending()).toBe(false);
});

test("the user feels the proxy in use begin and cease to answer", async () => {
  app.listen(mainOutboundsNotifierProvider, () => {});
  // 0 and 65,535 do not count as answers. The step to 120 gives the heavy impact, 130 changes
  // nothing, and the last step gives a medium one with a heavy one shortly after, hence the
  // polling.
  for (const delay of [0, 120, 130, 65_535]) send({ main: { a: delay } });
  await expect.poll(() => device.recorded.haptics).toEqual(["heavy", "medium", "heavy"]);
});
