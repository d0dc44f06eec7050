import { afterAll, expect, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { provider } from "../../../core/state/provider.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { LarkfellSubscription } from "../model/larkfell_subscription.ts";
import { importConnectableSubscriptions, lineNames } from "./import_subscriptions.ts";

const device = createDevice();
const app = await startForTest(device.connect());
await app.read(korvaneCoreServiceProvider).setup();
afterAll(async () => {
  app.dispose();
  await device.close();
});

const refProvider = provider((ref) => ref);

test("plans of one name are told apart by their last day in Japan", () => {
  const plans = [
    { id: 1, plan: { name: "Pro" }, endDate: "2025-03-31T15:00Z" },
    { id: 2, plan: { name: "Pro" }, endDate: "2025-06-30T14:59Z" },
    { id: 3, plan: { name: "Pro" }, endDate: null },
    { id: 4, plan: { name: "Lite" }, endDate: "2025-06-30T14:59Z" },
  ].map(LarkfellSubscription.fromJson);
  expect([...lineNames(plans).values()]).toEqual(["Pro · 2025/04/01 到期", "Pro · 2025/06/30 到期", "Pro", "Lite"]);
});

test("a plan that can't be downloaded stops the login, but no later update of the others", async () => {
  const plans = [
    { status: "active", aggSubId: "gone" },
    { status: "grace_period", aggSubId: "mini" },
    { status: "expired", aggSubId: "trial" },
  ].map(LarkfellSubscription.fromJson);
  const ref = app.read(refProvider);
  await expect(importConnectableSubscriptions(ref, plans, { activateFirst: true })).rejects.toMatchObject({
    message: "サブスクの取り込みに失敗 / 订阅导入失败: Subscription not found",
  });
  expect(await importConnectableSubscriptions(ref, plans)).toBe(1);
});

test("a plan without a link is skipped, and the next one becomes the active profile", async () => {
  const plans = [
    { id: 1, status: "active", aggSubId: null, plan: { name: "New" } },
    { id: 2, status: "active", aggSubId: "plus", plan: { name: "Plus" } },
    { id: 3, status: "active", aggSubId: "mini", plan: { name: "Mini" } },
  ].map(LarkfellSubscription.fromJson);
  expect(await importConnectableSubscriptions(app.read(refProvider), plans, { activateFirst: true })).toBe(2);
  expect(await app.read(activeProfileProvider.future)).toMatchObject({ name: "Plus" });
});
