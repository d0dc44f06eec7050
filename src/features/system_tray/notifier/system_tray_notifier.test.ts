import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { ConnectionForTest } from "../../../../testing/connection_for_test.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import type { AnyPreference } from "../../../core/preferences/preferences_notifier.ts";
import { connectionNotifierProvider } from "../../connection/notifier/connection_notifier.ts";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { mainOutboundsNotifierProvider } from "../../proxy/notifier/main_outbounds_notifier.ts";
import { proxiesOverviewNotifierProvider } from "../../proxy/notifier/proxies_overview_notifier.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { systemTrayNotifierProvider } from "./system_tray_notifier.ts";

let device: DevelopmentDevice;
let its: ConnectionForTest;
let toasts: string[];
beforeEach(async () => {
  device = createDevice();
  device.scenarios.speed = 50;
  its = new ConnectionForTest(device.connect());
  await its.load();
  toasts = [];
  hearToasts();
});
afterEach(async () => {
  its.app.dispose();
  await device.close();
});

function hearToasts() {
  const notices = its.app.read(inAppNotificationControllerProvider);
  notices.toasts.subscribe(({ kind, message }) => toasts.push(`${kind}: ${message}`));
}

const tray = () => its.app.read(systemTrayNotifierProvider.notifier);
const pick = (key: string) => tray().onTrayEvent({ kind: "menuItemClick", key });
const store = (preference: AnyPreference, value: unknown) => its.app.read(preference.notifier).update(value);

const { serviceMode, killSwitch, enableMixedPort, localProxyInVpn, localProxyAuth, lanSharingPassword } = ConfigOptions;

it.each([
  [false, { isVisible: false, isMinimized: false }],
  [true, { isVisible: true, isMinimized: true }],
])("the icon puts the window away and brings it back; kept in the dock: %s", async (keepInDock, away) => {
  await store(Preferences.keepInDock, keepInDock);
  await tray().onTrayEvent({ kind: "iconMouseDown" });
  expect(device.window.state).toMatchObject(away);
  await tray().onTrayEvent({ kind: "iconMouseDown" });
  expect(device.window.state).toMatchObject({ isVisible: true, isMinimized: false, isFocused: true });
});

it("copies the command only for a local proxy that is open, with the password only where it asks for one", async () => {
  await store(ConfigOptions.mixedPort, 12334);
  const open = "http://127.0.0.1:12334";
  const changes: readonly (readonly [AnyPreference, value: unknown, address: string | undefined])[] = [
    [serviceMode, "tun", undefined],
    [serviceMode, "router", undefined],
    [serviceMode, "proxy", open],
    [lanSharingPassword, "a@b:c", open],
    [localProxyAuth, true, "http://korvane:a%40b%3Ac@127.0.0.1:12334"],
    [serviceMode, "systemProxy", open],
    [killSwitch, true, undefined],
    [localProxyAuth, false, undefined],
    [localProxyInVpn, true, open],
    [enableMixedPort, false, undefined],
  ];
  for (const [option, value, address] of changes) {
    await store(option, value);
    device.switches.turn({ clipboard: null });
    await pick("copy:posix");
    expect(device.switches.now.clipboard?.match(/^export http_proxy=(\S+)/)?.[1]).toBe(address);
    expect(toasts.pop()).toMatch(address ? "success: Proxy command copied" : "info: The local proxy is closed");
  }
});

it("tells when the command could not be copied", async () => {
  await store(serviceMode, "proxy");
  vi.spyOn(its.app.read(platformProvider).device, "writeClipboard").mockRejectedValue(new Error("refused"));
  await pick("copy:cmd");
  expect(toasts).toEqual([expect.stringMatching(/^error: .*clipboard/)]);
});

it("switches to the modes that the device has and the kill switch allows", async () => {
  for (const [isKillSwitchOn, key, mode] of [
    [true, "mode:proxy", "tun"],
    [false, "mode:systemProxy", "tun"],
    [false, "mode:vpn", "tun"],
    [false, "mode:proxy", "proxy"],
    [true, "mode:tun", "tun"],
  ] as const) {
    await store(killSwitch, isKillSwitchOn);
    await pick(key);
    expect(its.app.read(serviceMode), key).toBe(mode);
  }
});

it("picks the profile, and a proxy that no page shows", async () => {
  const first = await its.addProfile("at:home");
  await its.addProfile("B");
  await pick(`profile:${first}`);
  await expect.poll(() => its.app.read(activeProfileProvider).value?.id).toBe(first);
  await pick("proxy:at:home"); // nothing runs yet
  await pick("connection");
  await expect.poll(() => its.status?.name).toBe("connected");

  const group = await its.app.read(proxiesOverviewNotifierProvider.future);
  const tag = group?.items.find(({ isGroup }) => !isGroup)?.tag;
  await its.load(); // the page has not asked for the group yet
  await expect.poll(() => its.status?.name).toBe("connected");
  hearToasts();
  await pick(`proxy:${tag}`);
  expect(toasts).toEqual([]);
  await expect.poll(() => its.app.read(proxiesOverviewNotifierProvider).value?.selected).toBe(tag);
  device.scenarios.turn("select-refused");
  await pick(`proxy:${tag}`);
  expect(toasts).toEqual(["error: Couldn’t switch to this proxy. Try again."]);

  await its.app.read(mainOutboundsNotifierProvider.notifier).chooseAutoMode("gaming"); // refused, too
  expect(its.app.read(Preferences.autoModeSelectPending)).toBe(true);
  device.scenarios.turn("select-refused", false);
  await pick(`proxy:${tag}`);
  expect(its.app.read(Preferences.autoModeSelectPending)).toBe(false);
});

it("quits only after the tunnel has stopped", async () => {
  await its.addProfile("A");
  await its.tap();
  await expect.poll(() => its.status?.name).toBe("connected");
  const destroy = vi.spyOn(device.window.desktop, "destroy");
  const statusAtEnd = new Promise((resolve) => destroy.mockImplementation(async () => resolve(its.status?.name)));
  await pick("quit");
  expect(await statusAtEnd).toBe("disconnected");
});

it("quits although the tunnel never stops and the tray can't be removed", async () => {
  vi.spyOn(its.app.read(connectionNotifierProvider.notifier), "abortConnection").mockReturnValue(new Promise(() => {}));
  vi.spyOn(device.window.desktop, "destroyTray").mockRejectedValue(new Error("no tray"));
  await pick("quit");
  expect(device.window.state.isDestroyed).toBe(true);
});
