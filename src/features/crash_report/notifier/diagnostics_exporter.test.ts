import { create } from "@bufbuild/protobuf";
import { timestampNow } from "@bufbuild/protobuf/wkt";
import { strFromU8, unzipSync } from "fflate";
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { ConnectionForTest } from "../../../../testing/connection_for_test.ts";
import { logRing } from "../../../core/logger/log_ring.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import type { Platform } from "../../../core/platform/platform.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import type { AnyProvider } from "../../../core/state/provider.ts";
import { OutboundGroupListSchema } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { connectionsNotifierProvider } from "../../connections/notifier/connections_notifier.ts";
import { mainOutboundsNotifierProvider } from "../../proxy/notifier/main_outbounds_notifier.ts";
import { proxiesOverviewNotifierProvider } from "../../proxy/notifier/proxies_overview_notifier.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { statsNotifierProvider } from "../../stats/notifier/stats_notifier.ts";
import { diagnosticsExporterProvider } from "./diagnostics_exporter.ts";

const crash = "2025-01-02T03-04-05-123-anr.txt";

let device: DevelopmentDevice;
let platform: Platform;
let user: ConnectionForTest;
let workingDir: string;
const write = (path: string, text: string) =>
  platform.files.write(`${workingDir}/${path}`, new TextEncoder().encode(text));

beforeEach(async () => {
  device = createDevice();
  device.scenarios.speed = 100;
  platform = device.connect();
  user = new ConnectionForTest(platform);
  ({ workingDir } = await platform.files.directories());
  await platform.files.makeDirectory(`${workingDir}/app_crashes`);
  await platform.preferences.write("plain", "subscription_hwid", "hush-device");
  await platform.preferences.write("plain", "old-license-key", "hush-license");
  await platform.preferences.write("plain", "per_app_proxy_exclude_list", "hush.app;;other.app");
  await user.load();
  await user.addProfile("Home"); // its password is "secret"
  await user.tap();
  await expect.poll(() => user.status?.name).toBe("connected");
});
afterEach(async () => {
  user.app.dispose();
  await device.close();
});

/** What the app hands to the core, which packs it, and the files in the pack. */
async function exportReport(description: string) {
  const core = user.app.read(korvaneCoreServiceProvider);
  const pack = vi.spyOn(core, "exportDiagnostics");
  const { path } = await user.app.read(diagnosticsExporterProvider).export(description, { unencrypted: true });
  const { extraFiles = {}, genericFiles = {} } = pack.mock.lastCall?.[0] ?? {};
  pack.mockRestore();
  const files = Object.entries({ ...extraFiles, ...genericFiles });
  const size = files.reduce((sum, [, { length }]) => sum + length, 0);
  const texts = files.map(([name, bytes]) => [name, strFromU8(bytes)]);
  return { size, handedOver: Object.fromEntries(texts), packed: unzipSync(await platform.files.read(path)) };
}

test("a report tells how the app is doing, and nothing that is nobody else's business", async () => {
  await user.app.read(Preferences.portalToken.notifier).update("hush-token");
  await user.app.read(Preferences.portalEmail.notifier).update("hush@mail.example");
  await user.app.read(ConfigOptions.lanSharingPassword.notifier).update("hush-lan");
  await user.app.read(ConfigOptions.connectionTestUrl.notifier).update("https://me:hush@a.example/hush?hush");
  appLogger("Test").info(`options: {"uuid":"hush"}`, new Error("Authorization: Bearer hush"));
  for (let day = 1; day <= 7; day++) {
    await write(`app_crashes/2025-01-0${day}T03-04-05-123-dart.txt`, "no answer from https://a.example?token=hush");
  }
  await write("app.log", "trojan://hush@hush.example:443 refused hush@mail.example, psk=hush");

  const { handedOver, packed } = await exportReport(" My link https://me:hush@a.example/s?hush is dead ");
  expect(JSON.stringify(handedOver)).not.toMatch(/hush|secret@/);
  expect(handedOver["description.txt"]).toBe("My link https://***@a.example/s?*** is dead");
  expect(Object.keys(handedOver).filter((name) => name.startsWith("app-crash"))).toEqual(
    [7, 6, 5, 4, 3].map((day) => `app-crash-2025-01-0${day}T03-04-05-123-dart.txt`),
  );
  expect(JSON.parse(handedOver["app-info.json"])).toMatchObject({
    app: { name: "Korvane", release: "general" },
    system: { os: "android", osVersion: "14", appLocale: "en" },
    connection: { status: "ConnectionStatus.connected()" },
    profiles: { count: 1, active: { type: "local", hasUserOverride: false } },
    core: { memory: expect.any(Number), connectionsOut: expect.any(Number) },
    proxies: expect.arrayContaining([expect.objectContaining({ items: expect.any(Array) })]),
    network: expect.any(Array),
    settings: {
      larkfell_portal_token: "<set>",
      larkfell_portal_email: "<set>",
      "old-license-key": "<set>",
      per_app_proxy_exclude_list: "<2 entries>",
      "connection-test-url": "https://***@***/***?***",
    },
  });
  const names = ["description.txt", "app-info.json", "app-logs.txt", "app.log", "background-core.zip"];
  expect(Object.keys(packed)).toEqual(expect.arrayContaining(names));
});

test("without a running core a report still has the rest, and of long logs the end", async () => {
  await user.tap();
  await write("app.log", `${"x".repeat(300_000)} the end`);
  const { handedOver } = await exportReport(" ");
  expect(handedOver).not.toHaveProperty(["description.txt"]);
  expect(handedOver).not.toHaveProperty(["background-core.zip"]);
  expect(handedOver["app.log"]).toMatch(/^x+ the end$/);
  expect(handedOver["app.log"]).toHaveLength(262_144);
  expect(JSON.parse(handedOver["app-info.json"])).toMatchObject({
    core: { error: expect.any(String) },
    proxies: { error: expect.any(String) },
    profiles: { count: 1 },
  });
});

test.each([
  ["info", "app.log"],
  ["list", `app-crash-${crash}`],
] as const)("a device that refuses `%s` costs a report only %s", async (method, missing) => {
  await write("app.log", "started");
  await write(`app_crashes/${crash}`, "no answer");
  await user.tap(); // a tunnel asks for files, too
  vi.spyOn(platform.files, method).mockRejectedValue(new Error("refused"));
  const { handedOver } = await exportReport("It broke");
  const names = ["description.txt", "app-info.json", "app-logs.txt", "app.log", `app-crash-${crash}`];
  expect(Object.keys(handedOver)).toEqual(expect.arrayContaining(names.filter((name) => name !== missing)));
  expect(handedOver).not.toHaveProperty([missing]);
});

test("a report about thousands of proxies fits into the core's message, and counts those that it leaves out", async () => {
  const facts = { type: "Trojan", urlTestTime: timestampNow(), ipinfo: { countryCode: "DE" } };
  const items = Array.from({ length: 7000 }, (_, i) => ({ ...facts, tag: `🇩🇪 Frankfurt ${i}` }));
  const groups = create(OutboundGroupListSchema, { items: [{ items }, { items }, { items }] });
  const { bgClient } = user.app.read(korvaneCoreServiceProvider).coreInterface;
  vi.spyOn(bgClient, "outboundsInfo").mockImplementation(async function* () {
    yield groups;
  });
  const log = "x".repeat(1_100_000);
  appLogger("Test").info(log);
  await write("app.log", log);
  for (let day = 1; day <= 5; day++) await write(`app_crashes/2025-01-0${day}T03-04-05-123-anr.txt`, log);

  const { handedOver, size } = await exportReport("It broke");
  expect(size).toBeLessThan(3_670_016);
  const { proxies }: { proxies: { items: unknown[]; leftOut: number }[] } = JSON.parse(handedOver["app-info.json"]);
  expect(proxies.map(({ items, leftOut }) => items.length + leftOut)).toEqual([7000, 7000, 7000]);
  expect(proxies[0]?.items.length).toBeGreaterThan(4000);
});

test("a report tells which of the core's streams ended, and when each is opened again", async () => {
  device.scenarios.turn("streams-cut");
  const streams: Readonly<Record<string, AnyProvider>> = {
    stats: statsNotifierProvider,
    connections: connectionsNotifierProvider,
    "active proxy": mainOutboundsNotifierProvider,
    proxies: proxiesOverviewNotifierProvider,
  };
  for (const stream of Object.values(streams)) onTestFinished(user.app.listen(stream, () => {}));
  await expect.poll(() => logRing.view("app", "FINE", "stats stream ended").length).toBeGreaterThan(1);
  const log = (await exportReport("")).handedOver["app-logs.txt"];
  for (const name of Object.keys(streams))
    expect(log).toContain(`${name} stream ended, resubscribing in 0:00:02.000000`);
  expect(log).toMatch(/StatsNotifier.* resubscribing in 0:00:04\.000000/);
});
