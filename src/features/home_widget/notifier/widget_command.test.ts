import { once } from "node:events";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { afterAll, beforeAll, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { ConnectionForTest } from "../../../../testing/connection_for_test.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { activeBreakpointNotifierProvider } from "../../../core/router/adaptive_layout/active_breakpoint_notifier.ts";
import { goRouterNotiferProvider } from "../../../core/router/go_router_notifer.ts";
import { valueOrThrow } from "../../../core/utils/result.ts";
import { readActiveProfile } from "../../profile/data/active_profile.ts";
import { profileRepositoryProvider } from "../../profile/data/profile_repository.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { runWidgetCommand } from "./widget_command.ts";

vi.mock("./widget_command.ts", { spy: true });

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

/** Until the link has had its effect, if it has any. */
async function follow(open: () => void) {
  const { mock } = vi.mocked(runWidgetCommand);
  const before = mock.calls.length;
  open();
  await expect.poll(() => mock.settledResults[before]?.type).toBe("fulfilled");
}
const tap = (command: string) => follow(() => user.tapsWidget(command));
/** As any other app can. */
const open = (command: string) => follow(() => user.opensLink(`korvane://widget/${command}`));

test("a switch of the widget sets a state, and only the widget can", async () => {
  const mode = () => its.app.read(ConfigOptions.ipv6Mode);
  await open("toggle/ipv6/on");
  expect(mode()).toBe("ipv4Only");
  for (const state of ["on", "on", "maybe"]) {
    await tap(`toggle/ipv6/${state}`);
    expect(mode()).toBe("preferIPv4");
  }
});

test("the kill switch is turned on with the user's word, and keeps the VPN mode", async () => {
  const isOn = () => its.app.read(ConfigOptions.killSwitch);
  its.answer = () => false;
  await tap("toggle/killswitch/on");
  expect([its.dialogs.length, isOn()]).toEqual([1, false]);
  its.answer = () => true;
  await tap("toggle/killswitch/on");
  expect(isOn()).toBe(true);
  await tap("toggle/mode/on");
  expect(toasts).toEqual(["The kill switch keeps VPN mode on"]);
  expect(its.app.read(ConfigOptions.serviceMode)).toBe("tun");
  await tap("toggle/killswitch/off");
  expect(isOn()).toBe(false);
});

test("the widget picks the profile, connects, and doesn't disconnect where that takes a hold or another app asks", async () => {
  const first = await its.addProfile("A");
  const second = await its.addProfile("B");
  const active = async () => (await readActiveProfile(its.app))?.id;
  await open(`profile/${first}`);
  expect(await active()).toBe(second);
  await tap(`profile/${first}`);
  expect(await active()).toBe(first);
  expect(device.recorded.openedScreens).toEqual(["launcher"]);

  const status = () => its.status?.name;
  await tap("disconnect");
  expect(status()).toBe("disconnected");
  await tap("connect");
  await expect.poll(status).toBe("connected");
  await tap("connect");
  expect(status()).toBe("connected");

  device.scenarios.turn("settings-refused");
  await tap(`profile/${second}`);
  await expect.poll(() => its.dialogs.length).toBe(1); // the user reads in the app why it doesn't run
  expect(device.recorded.openedScreens).toEqual(["launcher"]);
  device.scenarios.turn("settings-refused", false);

  await its.app.read(ConfigOptions.killSwitch.notifier).update(true);
  await tap("disconnect");
  expect(toasts).toEqual([expect.stringContaining("Hold the button to stop")]);
  await its.app.read(ConfigOptions.killSwitch.notifier).update(false);
  await open("disconnect");
  await expect.poll(status).toBe("connected");
  await tap("disconnect");
  expect(status()).toBe("disconnected");
});

test("only the widget has the active subscription updated", async () => {
  let downloads = 0;
  const server = createServer((_, response) => {
    downloads++;
    response.end("trojan://secret@vpn.example:443#A");
  }).listen(0, "127.0.0.1");
  onTestFinished(() => void server.close());
  await once(server, "listening");
  const profiles = await its.app.read(profileRepositoryProvider.future);
  const link = `http://127.0.0.1:${(server.address() as AddressInfo).port}/`;
  valueOrThrow(await profiles.upsertRemote(link, { activate: true }));
  await open("update");
  expect(downloads).toBe(1);
  await tap("update");
  expect(downloads).toBe(2);
});

test.each([
  ["killswitch", false],
  ["proxies/", false],
  ["%75pdate", true],
  ["added-later", true],
])("whether the widget has to confirm %s: %s", async (command, isAsked) => {
  its.calls = [];
  await open(command);
  expect(its.calls.includes("takeLink")).toBe(isAsked);
});
