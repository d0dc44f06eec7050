import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { stub } from "../../../../testing/stub.ts";
import { ProviderContainer } from "../../../core/state/container.ts";
import { type OutboundInfo, OutboundInfoSchema } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { currentRunProvider } from "../notifier/current_run.ts";
import { proxiesOverviewNotifierProvider } from "../notifier/proxies_overview_notifier.ts";
import { runningProxiesProvider } from "../notifier/running_proxies.ts";
import { isPinged, type TagTestsNotifier, tagTestsNotifierProvider } from "./tag_tests_notifier.ts";

const core = { build: () => null, urlTestProxies: vi.fn(), speedTest: vi.fn() };
let running: Map<string, OutboundInfo>;
let run: AbortController;
let app: ProviderContainer;
let tests: TagTestsNotifier;

// `resetAllMocks` also drops what the mocks return, so the default answer of `urlTestProxies` has
// to be set after it. The provider has a `disposeDelay` of 0, hence the empty listener that is
// held until `app.dispose()`.
beforeEach(() => {
  vi.useFakeTimers();
  vi.resetAllMocks();
  core.urlTestProxies.mockResolvedValue(true);
  running = new Map();
  run = new AbortController();
  for (const tag of "abcdef") tell(tag, {});
  app = new ProviderContainer({
    overrides: [
      stub(runningProxiesProvider, () => running),
      proxiesOverviewNotifierProvider.overrideWith(() => core),
      stub(currentRunProvider, () => () => run.signal),
    ],
  });
  app.listen(tagTestsNotifierProvider, () => {});
  tests = app.read(tagTestsNotifierProvider.notifier);
});
afterEach(() => {
  app.dispose();
  vi.useRealTimers();
});

/**
 * Builds a whole new entry, so flags that aren't passed are off again: telling only an upload
 * speed for "b" also ends its `uploadQueued`.
 */
function tell(tag: string, info: MessageInitShape<typeof OutboundInfoSchema>) {
  running.set(tag, create(OutboundInfoSchema, { tag, ...info }));
}

test("a proxy is being pinged until its result comes, the core refuses, or half a minute is over", async () => {
  const pinged = () => [...running.values()].flatMap((info) => (isPinged(tests.state, info) ? info.tag : [])).join("");
  await tests.pingTags(["a", "b"]);
  // The mark of "a" is 0n, as it had no test before. A result at 5n differs from it, while "b"
  // still matches its own 0n.
  tell("a", { urlTestTime: { seconds: 5n } });
  expect(pinged()).toBe("b");

  core.urlTestProxies.mockResolvedValue(false);
  await tests.pingTags(["a", "b"]);
  expect(pinged()).toBe("");

  core.urlTestProxies.mockResolvedValue(true);
  // The ping of "b" is refused only after 3 s, but at 2 s the ping of "a" takes its place. The
  // late refusal must not clear the newer marks. Those of "a" last from 2 s to 32 s, so they are
  // still there at 31 s.
  core.urlTestProxies.mockReturnValueOnce(new Promise((resolve) => setTimeout(resolve, 3000, false)));
  const earlier = tests.pingTags(["b"]);
  vi.advanceTimersByTime(2000);
  await tests.pingTags(["a"]);
  vi.advanceTimersByTime(29_000);
  await earlier;
  expect(pinged()).toBe("a");
  vi.advanceTimersByTime(1000);
  expect(pinged()).toBe("");
});

test("three proxies at a time are tested for their speed, until others are asked for or the tunnel stops", async () => {
  const begun = () => core.speedTest.mock.calls.map(([tag]) => tag).join("");
  core.speedTest.mockImplementation(async (tag) =>
    tell(tag, { uploadQueued: tag === "b", uploadTesting: tag === "c" }),
  );
  const done = vi.fn();
  void tests.speedTestTags([..."abcdef"]).then(done);
  // The notifier polls every 300 ms and gives a test 4000 ms to begin. At 3900 ms "a" is still
  // waited for; at 4200 ms it is given up and "d" takes its place.
  await vi.advanceTimersByTimeAsync(3900);
  expect(begun()).toBe("abc");
  await vi.advanceTimersByTimeAsync(300); // nobody saw the test of "a": it must have been short
  expect(begun()).toBe("abcd");
  // "b" was seen under way before, so the next poll takes the missing flags as its end.
  tell("b", { uploadSpeed: 7n });
  await vi.advanceTimersByTimeAsync(300);
  expect(begun()).toBe("abcde");

  void tests.speedTestTags(["f"]);
  await vi.advanceTimersByTimeAsync(300);
  expect(done).toHaveBeenCalled();
  expect(begun()).toBe("abcdef");

  core.speedTest.mockClear();
  void tests.speedTestTags([..."abcdef"]);
  // The three workers have called the core before `speedTestTags` returns, so "abc" is begun even
  // though the run is aborted right after; nothing follows.
  run.abort();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(begun()).toBe("abc");
});
