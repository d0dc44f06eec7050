import { afterAll, expect, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { SubscriptionPreferences } from "./subscription_preferences.ts";

const device = createDevice();
afterAll(() => device.close());

test("a device keeps its id for good, unless it can't be sent", async () => {
  const platform = device.connect();
  const readHwid = async () => (await startForTest(platform)).read(SubscriptionPreferences.hwid);
  const hwid = await readHwid();
  expect(hwid).toMatch(/^[A-Za-z\d]{24}$/);
  expect(await readHwid()).toBe(hwid);
  for (const invalid of ["with a space", "x".repeat(257), "é"]) {
    await platform.preferences.write("plain", "subscription_hwid", invalid);
    expect(await readHwid()).toMatch(/^[A-Za-z\d]{24}$/);
  }
});
