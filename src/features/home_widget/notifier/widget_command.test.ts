import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { ConnectionForTest } from "../../../../testing/connection_for_test.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { activeBreakpointNotifierProvider } from "../../../core/router/adaptive_layout/active_breakpoint_notifier.ts";
import { goRouterNotiferProvider } from "../../../core/router/go_router_notifer.ts";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";

const device = createDevice();
device.scenarios.speed = 50;
const its = new ConnectionForTest(device.connect());
const toasts: string[] = [];
const { user } = device;

beforeAll(async () => {
  await its.load();
  const { app } = its;
  await app.read(Preferences.introCompleted.notifier).update(true);
  await app.read(Preferences.loggedIn.notifier).update(true);
  app.read(activeBreakpointNotifierProvider.notifier).update("mobile");
  app.listen(goRouterNotiferProvider, () => {});
  app.read(inAppNotificationControllerProvider).toasts.subscribe(({ message }) => toasts.push(message));
});
beforeEach(() => {
  toasts.length = 0;
  its.dialogs = [];
});
afterAll(async () => {
  its.app.dispose();
  await device.close();
});

/** Until what was asked for before is done. */
const settled = () => new Promise((resolve) => setTimeout(resolve, 100));

test("a switch of the widget sets a state, and only the widget can", async () => {
  const mode = () => its.app.read(ConfigOptions.ipv6Mode);
  user.opensLink("korvane://widget/toggle/ipv6/on");
  await settled();
  expect(mode()).toBe("ipv4Only");
  user.tapsWidget("toggle/ipv6/on");
  await expect.poll(mode).toBe("preferIPv4");
  user.tapsWidget("toggle/ipv6/on");
  user.tapsWidget("toggle/ipv6/maybe");
  await settled();
  expect(mode()).toBe("preferIPv4");
});

test("the kill switch is turned on with the user's word, and keeps the VPN mode", async () => {
  const isOn = () => its.app.read(ConfigOptions.killSwitch);
  its.answer = () => false;
  user.tapsWidget("toggle/killswitch/on");
  await expect.poll(() => its.dialogs.length).toBe(1);
  await settled();
  expect(isOn()).toBe(false);
  its.answer = () => true;
  user.tapsWidget("toggle/killswitch/on");
  await expect.poll(isOn).toBe(true);
  user.tapsWidget("toggle/mode/on");
  await expect.poll(() => toasts).toEqual(["The kill switch keeps VPN mode on"]);
  expect(its.app.read(ConfigOptions.serviceMode)).toBe("tun");
  user.tapsWidget("toggle/killswitch/off");
  await expect.poll(isOn).toBe(false);
});

test("the widget picks the profile, connects, and doesn't disconnect where that takes a hold or another app asks", async () => {
  await its.addProfile("A");
  const second = await its.addProfile("B");
  user.tapsWidget(`profile/${second}`);
  await expect.poll(() => its.app.read(activeProfileProvider).value?.id).toBe(second);
  await expect.poll(() => device.recorded.openedScreens).toEqual(["launcher"]);

  const status = () => its.status?.name;
  user.tapsWidget("disconnect");
  await settled();
  expect(status()).toBe("disconnected");
  user.tapsWidget("connect");
  await expect.poll(status).toBe("connected");
  user.tapsWidget("connect");
  await settled();
  expect(status()).toBe("connected");

  await its.app.read(ConfigOptions.killSwitch.notifier).update(true);
  user.tapsWidget("disconnect");
  await expect.poll(() => toasts).toEqual([expect.stringContaining("Hold the button to stop")]);
  expect(status()).toBe("connected");
  await its.app.read(ConfigOptions.killSwitch.notifier).update(false);
  its.calls = [];
  user.opensLink("korvane://widget/disconnect");
  await expect.poll(() => its.calls).toContain("takeLink");
  await settled();
  expect(its.calls).not.toContain("stop");
  user.tapsWidget("disconnect");
  await expect.poll(status).toBe("disconnected");
});
