import { afterAll, expect, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { turnOnChain } from "./turn_on_chain.ts";

const device = createDevice();
const app = await startForTest(device.connect());
afterAll(async () => {
  app.dispose();
  await device.close();
});

test("one hop takes the place of the other, but only on an engine whose terms the user accepts", async () => {
  const toasts: string[] = [];
  app.read(inAppNotificationControllerProvider).toasts.subscribe(({ message }) => toasts.push(message));
  const stored = () => [
    app.read(ConfigOptions.chainStatus),
    app.read(ConfigOptions.extraSecurityMode),
    app.read(ConfigOptions.unblockerMode),
  ];
  await app.read(Preferences.warpConsentGiven.notifier).update(true);

  expect(await turnOnChain(app, "extraSecurity")).toBe(true);
  expect(stored()).toEqual(["extraSecurity", "warp", "psiphon"]);
  expect(await turnOnChain(app, "unblocker")).toBe(false); // no page is there that could ask
  expect(stored()).toEqual(["extraSecurity", "warp", "psiphon"]);
  expect(toasts).toEqual(["Psiphon license required"]);

  const whenTurnedOn: unknown[] = [];
  app.listen(ConfigOptions.chainStatus, () => whenTurnedOn.push(stored()));
  expect(await turnOnChain(app, "unblocker", "warp")).toBe(true);
  expect(whenTurnedOn).toEqual([["unblocker", "warp", "warp"]]); // never on the engine that was declined
});
