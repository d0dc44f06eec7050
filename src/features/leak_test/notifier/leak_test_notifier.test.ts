import { setMaxListeners } from "node:events";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { type LeakScenarioName, leakScenarios } from "../../../../host/outside/leak_test_services.ts";
import { ConnectionForTest } from "../../connection/connection_for_test.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { LeakTestReport } from "../model/leak_test_report.ts";
import { LeakTestState } from "../model/leak_test_state.ts";
import { leakTestNotifierProvider } from "./leak_test_notifier.ts";
import { torrentLeakNotifierProvider } from "./torrent_leak_notifier.ts";

setMaxListeners(0); // one signal ends all requests of a test

let device: DevelopmentDevice;
let phone: ConnectionForTest;
beforeEach(async () => {
  device = createDevice();
  device.switches.turn({ networkCountry: "ir", locales: ["fa-IR"], timeZone: "Asia/Tehran" });
  device.scenarios.speed = 100;
  phone = new ConnectionForTest(device.connect());
  await phone.load();
  await phone.addProfile("A");
});
afterEach(async () => {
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
  const verdicts = [addressVerdict, ipv6Verdict, dnsVerdict, webRtcVerdict].map(
    (of) => state.report && of(state.report),
  );
  return `${verdicts.join(" ")}: ${LeakTestState.verdict(state)}`;
}

test("what gets out around the VPN is found, and what can't be found out is not safe", async () => {
  await connect();
  const outcomes: Partial<Record<LeakScenarioName | "", string>> = {
    "": "safe safe safe safe: safe",
    "address-leak": "leak leak safe leak: leak",
    "dns-leak": "safe safe leak safe: leak",
    "webrtc-leak": "safe safe safe leak: leak",
    "ipv6-leak": "leak leak safe leak: leak",
    "address-services-fail": "safe unknown safe unsure: unsure",
    "dns-services-fail": "safe safe unknown safe: unknown",
  };
  const found: typeof outcomes = {};
  for (const name of Object.keys(outcomes) as LeakScenarioName[]) {
    leakScenarios.clear();
    leakScenarios.add(name);
    found[name] = await run();
  }
  expect(found).toEqual(outcomes);
});

test("in proxy mode WebRTC goes around the proxy", async () => {
  await phone.app.read(ConfigOptions.serviceMode.notifier).update("proxy");
  await connect();
  expect(await run()).toBe("safe safe safe leak: leak");
});

test("a test that was given up changes nothing any more", async () => {
  await connect();
  const test = phone.app.read(leakTestNotifierProvider.notifier);
  const first = test.run();
  await vi.waitFor(() => expect(phone.app.read(leakTestNotifierProvider).report).toBeTruthy());
  test.reset();
  await first;
  expect(phone.app.read(leakTestNotifierProvider)).toEqual(LeakTestState.idle);
});

test("a torrent client that goes around the proxy shows up", async () => {
  await connect();
  await run();
  leakScenarios.add("torrent-leak");
  phone.app.listen(torrentLeakNotifierProvider, () => {});
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
  phone.app.read(torrentLeakNotifierProvider.notifier).start();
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
  await preferences.write("plain", "app-proxy-port", 18_000 + Math.floor(Math.random() * 2000));
  await phone.load();
  phone.app.listen(leakTestNotifierProvider, () => {});
  await vi.waitFor(() => expect(phone.status?.name).toBe("connected"), 10_000);
  expect(await run()).toBe("safe safe safe safe: safe");
});
