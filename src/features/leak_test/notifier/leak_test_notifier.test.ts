/*
 * Runs the leak test against a simulated device whose outside services can be told to leak or
 * fail, and compares the verdicts as one line of text. `beforeEach` builds a phone with one
 * profile, `connect` brings the tunnel up and listens to the leak test's state, and `run` gives
 * the four verdicts and the total. Some cases go through scenarios, others interrupt a run, count
 * its lookups or fake the timers. The scenarios are one set shared by the tests, so `afterEach`
 * empties it.
 */
import { setMaxListeners } from "node:events";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { leakScenarios } from "../../../../host/outside/leak_test_services.ts";
import { ConnectionForTest } from "../../../../testing/connection_for_test.ts";
import { connectionNotifierProvider } from "../../connection/notifier/connection_notifier.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { LeakTestService } from "../data/leak_test_service.ts";
import { LeakTestReport } from "../model/leak_test_report.ts";
import { LeakTestState } from "../model/leak_test_state.ts";
import { leakTestNotifierProvider } from "./leak_test_notifier.ts";
import { torrentLeakNotifierProvider } from "./torrent_leak_notifier.ts";

setMaxListeners(0); // one signal ends all requests of a test

let device: DevelopmentDevice;
let phone: ConnectionForTest;
beforeEach(async () => {
  device = createDevice();
  // With these hints an exit in "de" is abroad, so the address verdict can be safe even while the
  // user's own address is unknown.
  device.switches.turn({ networkCountry: "ir", locales: ["fa-IR"], timeZone: "Asia/Tehran" });
  device.scenarios.speed = 100;
  phone = new ConnectionForTest(device.connect());
  await phone.load();
  await phone.addProfile("A");
});
afterEach(async () => {
  // A test that fails while its timers are faked would otherwise hand them on to the cleanup below
  // and to the next test.
  vi.useRealTimers();
  leakScenarios.clear();
  phone.app.dispose();
  await device.close();
});

async function connect() {
  await phone.tap();
  await vi.waitFor(() => expect(phone.status?.name).toBe("connected"), 10_000);
  phone.app.listen(leakTestNotifierProvider, () => {});
}

/** The verdicts on the addresses, IPv6, DNS, WebRTC, and on all together. */
async function run() {
  await phone.app.read(leakTestNotifierProvider.notifier).run();
  const state = phone.app.read(leakTestNotifierProvider);
  const { addressVerdict, ipv6Verdict, dnsVerdict, webRtcVerdict } = LeakTestReport;
  // Without a report each verdict is null, which `join` writes as nothing: a failed port gives
  // three spaces and then ": unknown".
  const verdicts = [addressVerdict, ipv6Verdict, dnsVerdict, webRtcVerdict].map(
    (of) => state.report && of(state.report),
  );
  return `${verdicts.join(" ")}: ${LeakTestState.verdict(state)}`;
}

test("what gets out around the VPN is found, and what can't be found out is not safe", async () => {
  await connect();
  // The last word is the worst of the four and of the routing verdict, in the order pending, leak,
  // unsure, unknown, safe. So "unknown unknown unsure unsure" adds up to unsure, while one unknown
  // among safe ones gives unknown.
  const outcomes: Readonly<Record<string, string>> = {
    "": "safe safe safe safe: safe",
    "address-leak": "leak leak leak leak: leak",
    "dns-leak": "safe safe leak safe: leak",
    "webrtc-leak": "safe safe safe leak: leak",
    "ipv6-leak": "leak leak safe leak: leak",
    "address-services-fail": "unknown unknown unsure unsure: unsure",
    "dns-services-fail": "safe safe unknown safe: unknown",
    "stun-silent": "safe safe safe safe: safe",
    // Neither what the DNS service saw nor a leaking IPv6 address may pass for an exit of the proxy.
    "dns-service-direct": "safe safe safe safe: safe",
    "dns-service-direct own-address-unknown dns-leak webrtc-leak": "safe safe leak leak: leak",
    "ipv6-leak own-address-unknown dns-leak": "unknown leak leak leak: leak",
  };
  const found: Record<string, string> = {};
  for (const names of Object.keys(outcomes)) {
    // The runs share one connection, so scenarios left from the round before would mix with the
    // next.
    leakScenarios.clear();
    for (const name of names.split(" ")) leakScenarios.add(name);
    found[names] = await run();
  }
  expect(found).toEqual(outcomes);
});

test("in proxy mode WebRTC goes around the proxy", async () => {
  // Set before connecting. The run then opens no port and hands the probes null in place of the
  // local SOCKS proxy, which is why the STUN answer shows the user's own address while the other
  // checks stay safe.
  await phone.app.read(ConfigOptions.serviceMode.notifier).update("proxy");
  await connect();
  expect(await run()).toBe("safe safe safe leak: leak");
});

test("options that the core has refused aren't judged", async () => {
  await connect();
  device.scenarios.turn("settings-refused");
  device.scenarios.turn("background-settings-refused");
  // The stored region now differs from the one in the running options. The routing verdict is
  // built from the running ones, so the total stays safe instead of turning unsure over a direct
  // region rule.
  await phone.app.read(ConfigOptions.region.notifier).update("ir");
  expect(await run()).toBe("safe safe safe safe: safe");
});

test("a DNS service that names servers without end gets few of them looked up", async () => {
  await connect();
  const many = Array.from({ length: 200 }, (_, i) => `192.0.2.${i}`);
  vi.spyOn(LeakTestService.prototype, "ipLeakDnsServers").mockResolvedValueOnce(many);
  await run();
  expect(phone.calls.filter((call) => many.includes(call))).toEqual(many.slice(0, 16));
});

test("a test that was given up changes nothing any more", async () => {
  await connect();
  const test = phone.app.read(leakTestNotifierProvider.notifier);
  const first = test.run();
  // Resetting before a report exists would not show that a run already publishing is stopped.
  await vi.waitFor(() => expect(phone.app.read(leakTestNotifierProvider).report).toBeTruthy());
  test.reset();
  // An aborted run resolves instead of rejecting, so this also checks that `run` swallows the
  // error of the abort.
  await first;
  expect(phone.app.read(leakTestNotifierProvider)).toEqual(LeakTestState.idle);
});

test("a new run ends the one before it", async () => {
  await connect();
  const state = () => phone.app.read(leakTestNotifierProvider);
  leakScenarios.add("address-leak");
  phone.hold("id"); // the DNS test's first request
  const first = phone.app.read(leakTestNotifierProvider.notifier).run();
  // The first run has now published its leaking addresses and is stuck before its DNS result, so
  // it still has things to publish when the second one starts.
  await expect.poll(() => state().report?.families).toBeTruthy();
  leakScenarios.clear();
  const second = run();
  await expect.poll(() => state().report?.exit[0]?.country).toBe("de");
  const exits = new Set<string | undefined>();
  // Listening starts once the second run's exit is in the state. Anything the first run still
  // published would add the country of its own exit to the set.
  phone.app.listen(leakTestNotifierProvider, (_, { report }) => exits.add(report?.exit[0]?.country));
  phone.hold("nothing");
  await first;
  expect(await second).toBe("safe safe safe safe: safe");
  expect([...exits]).toEqual(["de"]);
});

test("a torrent client that goes around the proxy shows up", async () => {
  await connect();
  // Peers are classified by the report of a finished leak test; without one the peer's kind would
  // be "other" and not "yours".
  await run();
  leakScenarios.add("torrent-leak");
  phone.app.listen(torrentLeakNotifierProvider, () => {});
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
  phone.app.read(torrentLeakNotifierProvider.notifier).start();
  // Exactly one poll interval, so one poll has to find the peer. After the switch back to real
  // timers nothing moves the faked interval on.
  vi.advanceTimersByTime(10_000);
  vi.useRealTimers();
  await vi.waitFor(() => {
    const [peer] = phone.app.read(torrentLeakNotifierProvider).peers;
    expect([peer?.address.kind, peer?.port]).toEqual(["yours", 51413]);
  });
});

test("a core that runs without the app's port opens it for the test", async () => {
  await connect();
  const { preferences } = device.connect();
  // The random part is 0 to 1999, which gives ports from 18000 to 19999.
  await preferences.write("plain", "app-proxy-port", 18_000 + Math.floor(Math.random() * 2000));
  await phone.load();
  phone.app.listen(leakTestNotifierProvider, () => {});
  await vi.waitFor(() => expect(phone.status?.name).toBe("connected"), 10_000);
  expect(await run()).toBe("safe safe safe safe: safe");
});

test("a port that never opens fails the test, and the tunnel is reconnected for it only once", async () => {
  // Replaced by a call that succeeds without doing anything, so the port stays closed and each run
  // has to wait until it gives up.
  const reconnect = vi
    .spyOn(phone.app.read(connectionNotifierProvider.notifier), "reconnect")
    .mockResolvedValue({ ok: true, value: undefined });
  phone.app.listen(leakTestNotifierProvider, () => {});
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  let isOver = false;
  const runs = run()
    .then(run)
    .finally(() => (isOver = true));
  // A run waits up to 40 times 500 ms for the port, so the two take about 40 seconds of faked
  // time.
  while (!isOver) await vi.advanceTimersByTimeAsync(500);
  await runs;
  expect(phone.app.read(leakTestNotifierProvider)).toEqual({ portFailed: true, report: null, running: false });
  expect(reconnect).toHaveBeenCalledOnce();
});
