import { afterEach, beforeEach, expect, it, test, vi } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { stub } from "../../../../testing/stub.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { appsAroundVpnProvider } from "./apps_around_vpn.ts";
import {
  killSwitchFirewallReleaseProvider,
  setKillSwitchAllowLan,
  setKillSwitchCustomRouting,
  setKillSwitchWith,
} from "./set_kill_switch.ts";

let device: DevelopmentDevice;
beforeEach(() => {
  device = createDevice();
});
afterEach(() => device.close());

/** The app of a user who always gives this answer, and all that happens in it. */
async function start(stored: Record<string, string | boolean>, answer?: boolean) {
  const platform = device.connect();
  for (const [key, value] of Object.entries(stored)) await platform.preferences.write("plain", key, value);
  const events: string[] = [];
  const note = <T>(event: string, outcome: T) => {
    events.push(event);
    return outcome;
  };
  const app = await startForTest(platform, [
    stub(dialogNotifierProvider, () => ({
      _show: async () => note("warning", answer),
      showConfirmation: async ({ title }: { title: string }) => note(title, answer ?? false),
    })),
    stub(killSwitchFirewallReleaseProvider, () => async () => note("release", false)),
  ]);
  vi.spyOn(app.read(korvaneCoreServiceProvider).coreInterface, "killSwitchChanged").mockImplementation(
    async (isOn, allowLan) => note(`system: ${isOn}, LAN ${allowLan}`, undefined),
  );
  app.listen(ConfigOptions.serviceMode, (_, mode) => events.push(`mode: ${mode}`));
  app.listen(ConfigOptions.killSwitch, (_, isOn) => events.push(`kill switch: ${isOn}`));
  app.listen(ConfigOptions.killSwitchCustomRouting, (_, isOn) => events.push(`custom routing: ${isOn}`));
  return { app, events, platform };
}

const turn = (isOn: boolean) => (app: ProviderContainer) => setKillSwitchWith(app, isOn);
const route = (isOn: boolean) => (app: ProviderContainer) => setKillSwitchCustomRouting(app, isOn);
const on = ["kill switch: true", "system: true, LAN true"];
const off = ["kill switch: false", "system: false, LAN true", "release", "The firewall is still on"];

test.each([
  ["on, from the proxy mode", turn(true), { "service-mode": "proxy" }, true, ["warning", "mode: tun", ...on]],
  ["on, from the router mode", turn(true), { "service-mode": "router" }, true, ["warning", ...on]],
  ["on, but not wanted", turn(true), { "service-mode": "proxy" }, false, ["warning"]],
  ["on, but dismissed", turn(true), { "service-mode": "proxy" }, undefined, ["warning"]],
  ["off", turn(false), { "kill-switch": true }, undefined, off],
  ["custom routing on", route(true), {}, true, ["Turn on custom routing?", "custom routing: true"]],
  ["custom routing on, but not wanted", route(true), {}, false, ["Turn on custom routing?"]],
  ["custom routing off", route(false), { "kill-switch-custom-routing": true }, undefined, ["custom routing: false"]],
  [
    "local network off",
    (app: ProviderContainer) => setKillSwitchAllowLan(app, false),
    {},
    undefined,
    ["system: false, LAN false"],
  ],
])("%s", async (_, act, stored, answer, expected) => {
  const { app, events } = await start(stored, answer);
  await act(app);
  expect(events).toEqual(expected);
});

test.each([
  ["exclude", "a;b", "App-based routing · Bypass: 2 apps"],
  ["include", "a", "App-based routing · Proxy only: 1 app"],
  ["include", "", null],
])("custom routing tells which apps it lets out: %s %j", async (mode, list, expected) => {
  const lists = { per_app_proxy_enabled: true, per_app_proxy_mode: mode, [`per_app_proxy_${mode}_list`]: list };
  const { app } = await start(lists);
  expect(app.read(appsAroundVpnProvider)).toBe(expected);
});

it("releases nothing while it can't be turned off", async () => {
  const { app, events, platform } = await start({ "kill-switch": true });
  vi.spyOn(platform.preferences, "write").mockRejectedValue(new Error("disk full"));
  await setKillSwitchWith(app, false);
  expect([events, app.read(ConfigOptions.killSwitch)]).toEqual([[], true]);
});
