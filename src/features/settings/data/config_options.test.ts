import { create, toBinary } from "@bufbuild/protobuf";
import { afterEach, beforeEach, expect, it } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { appDirectoriesProvider } from "../../../core/directories/app_directories_provider.ts";
import type { Platform } from "../../../core/platform/platform.ts";
import type { PreferenceValue } from "../../../core/platform/preference_store.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { valueOrThrow } from "../../../core/utils/result.ts";
import { Outbound, RouteRuleSchema } from "../../../korvanecore/generated/config/route_rule_pb.ts";
import { appProxyProvider } from "./app_proxy.ts";
import { configOptionRepositoryProvider } from "./config_option_repository.ts";
import { ConfigOptions } from "./config_options.ts";

let device: DevelopmentDevice;
let platform: Platform;
beforeEach(() => {
  device = createDevice();
  platform = device.connect();
});
afterEach(() => device.close());

async function start(stored: Record<string, PreferenceValue> = {}) {
  for (const [key, value] of Object.entries(stored)) await platform.preferences.write("plain", key, value);
  return startForTest(platform);
}

const build = async (app: ProviderContainer, override: object | null = null) =>
  valueOrThrow(
    await app.read(configOptionRepositoryProvider).fullOptionsOverrided(override && JSON.stringify(override)),
  ).toJson();

it("sends the core everything that the user did not touch, too", async () => {
  const app = await start();
  const { port, secret } = app.read(appProxyProvider) ?? {};
  expect(await build(app)).toEqual({
    "enable-tun": true,
    "set-system-proxy": false,
    "router-mode": false,
    "strict-route": true,
    "excluded-ranges": [],
    region: "other",
    "ipv6-mode": "ipv4_only",
    "block-quic": true,
    "remote-dns-address": "https://1.1.1.1/dns-query",
    "direct-dns-address": "local",
    "connection-test-url": "https://www.gstatic.com/generate_204",
    "tls-tricks": { "enable-fragment": false, "fragment-size": "1-10", "fragment-sleep": "1-10" },
    "enable-mixed-port": true,
    "mixed-port": 12334,
    "local-proxy-in-vpn": false,
    "local-proxy-auth": false,
    "lan-sharing-password": "",
    "allow-connection-from-lan": false,
    "lan-sharing-port": 12338,
    "kill-switch": false,
    "kill-switch-allow-lan": true,
    "kill-switch-firewall": true,
    "chain-status": "off",
    "default-proxy": "lowest",
    "find-process": false,
    "log-level": "warn",
    "log-level-until": "",
    "log-level-after": "",
    "app-proxy-port": port,
    "app-proxy-secret": secret,
    "route-rule": { rules: expect.any(Array) },
  });
  expect(port).toBeGreaterThanOrEqual(20_000);
  expect((await start()).read(appProxyProvider)).toEqual({ port, secret });
  expect(await platform.preferences.load("plain")).toEqual({ "app-proxy-port": port });
});

it.each([-1, 70_000, 12_334])("makes another port for the app in place of a stored %d", async (port) => {
  await platform.preferences.write("protected", "app-proxy-secret", "secret");
  const made = (await start({ "app-proxy-port": port })).read(appProxyProvider)?.port;
  expect(made).toSatisfy((made) => made >= 20_000 && made < 40_000);
});

it.each([
  [5000, 5000, 12_338],
  [12_338, undefined, 12_339],
  [undefined, 12_334, 12_338],
  [12_338, 12_334, 12_334],
])("never sends two equal ports: the proxy's is stored as %s, the sharing port as %s", async (proxy, shared, sent) => {
  const app = await start({ ...(proxy && { "mixed-port": proxy }), ...(shared && { "lan-sharing-port": shared }) });
  expect(await build(app)).toMatchObject({ "mixed-port": proxy ?? 12_334, "lan-sharing-port": sent });
});

it("gives the core its own names of what is stored", async () => {
  const stored = {
    "service-mode": "router",
    "ipv6-mode": "prefer_ipv6",
    "default-proxy": "first-alive",
    "excluded-ranges": "10.0.0.0/8;::1",
    "fragment-size": "7",
    "chain-status": "extra_security",
    "extra-security-mode": "warp",
    "extra-security-warp-tunnel": "warp_masque",
    "extra-security-psiphon-region": "india",
    "unblocker-mode": "profile",
  };
  const app = await start(stored);
  expect(await build(app)).toMatchObject({
    "enable-tun": true,
    "router-mode": true,
    "ipv6-mode": "prefer_ipv6",
    "default-proxy": "first-alive",
    "excluded-ranges": ["10.0.0.0/8", "::1"],
    "tls-tricks": { "fragment-size": "7" },
    "chain-status": "extra_security",
    "extra-security": { mode: "warp_masque", "psiphon-region": "IN", "psiphon-protocol": "auto" },
  });
  expect(app.read(ConfigOptions.unblockerMode)).toBe("psiphon");
});

it("lets a profile ask for options, but not over the user's own", async () => {
  const app = await start();
  const asked = {
    "tls-tricks": { "enable-fragment": true },
    "chain-status": "extra_security",
    "extra-security": { mode: "psiphon" },
    "connection-test-url": "https://profile.example/",
  };
  expect(await build(app, asked)).toMatchObject({
    "tls-tricks": { "enable-fragment": true, "fragment-size": "1-10" },
    "chain-status": "extra_security",
    "extra-security": { mode: "psiphon" },
    "connection-test-url": "https://profile.example/",
  });

  await app.read(ConfigOptions.chainStatus.notifier).update("unblocker");
  await app.read(ConfigOptions.connectionTestUrl.notifier).update("https://www.gstatic.com/generate_204");
  const options = await build(app, asked);
  expect(options).toMatchObject({
    "chain-status": "unblocker",
    unblocker: { mode: "psiphon" },
    "connection-test-url": "https://www.gstatic.com/generate_204",
  });
  expect(options).not.toHaveProperty("extra-security");
});

it("lets nothing out around the VPN while the kill switch is on", async () => {
  const stored = {
    "service-mode": "proxy",
    region: "ir",
    "excluded-ranges": "10.0.0.0/8",
    "remote-dns-address": "local",
  };
  const app = await start(stored);
  const { baseDir } = await app.read(appDirectoriesProvider.future);
  const rules = [
    { name: "builtin:bypassLan", outbound: Outbound.direct },
    { name: "builtin:bypassRegion", outbound: Outbound.direct },
    { name: "bank", outbound: Outbound.direct_with_fragment },
    { name: "ads", outbound: Outbound.block },
  ];
  const file = toBinary(RouteRuleSchema, create(RouteRuleSchema, { rules }));
  await platform.files.write(`${baseDir}/route_rule.proto`, file);
  const names = (options: Awaited<ReturnType<typeof build>>) =>
    (options["route-rule"] as { rules: { name: string }[] }).rules.map(({ name }) => name);
  expect(await build(app)).toMatchObject({ "enable-tun": false, region: "ir", "excluded-ranges": ["10.0.0.0/8"] });

  await app.read(ConfigOptions.killSwitch.notifier).update(true);
  const closed = await build(app, { "kill-switch": false, "enable-tun": false, "strict-route": false });
  expect(closed).toMatchObject({
    "kill-switch": true,
    "enable-tun": true,
    "strict-route": true,
    region: "other",
    "excluded-ranges": [],
    "remote-dns-address": "https://1.1.1.1/dns-query",
  });
  expect(names(closed)).toEqual(["builtin:blockAds", "builtin:bypassLan", "ads"]);

  await app.read(ConfigOptions.killSwitchCustomRouting.notifier).update(true);
  const custom = await build(app);
  expect(custom).toMatchObject({
    "enable-tun": true,
    region: "ir",
    "excluded-ranges": [],
    "remote-dns-address": "local",
  });
  expect(names(custom)).toHaveLength(6);
});

it("is the same to the core when a hop that is off changes, but not when the region does", async () => {
  const app = await start();
  const read = () => app.read(ConfigOptions.singboxConfigOptions.future);
  const before = await read();
  await app.read(ConfigOptions.unblockerPsiphonRegion.notifier).update("japan");
  expect(before.equals(await read())).toBe(true);
  await app.read(ConfigOptions.region.notifier).update("cn");
  expect(before.equals(await read())).toBe(false);
  expect(app.read(ConfigOptions.directDnsAddress)).toBe("udp://223.5.5.5");
});

it("sends nothing in the place of rules or an override that can't be read", async () => {
  const app = await start();
  const repository = app.read(configOptionRepositoryProvider);
  expect(await repository.fullOptionsOverrided("[{}]")).toMatchObject({ ok: false });
  const { baseDir } = await app.read(appDirectoriesProvider.future);
  await platform.files.write(`${baseDir}/route_rule.proto`, new Uint8Array([255, 255]));
  expect(await repository.fullOptionsOverrided(null)).toMatchObject({
    ok: false,
    failure: { name: "ConfigOptionFailure.unexpected" },
  });
});
