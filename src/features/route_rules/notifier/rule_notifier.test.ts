/*
 * Runs the rule editor in an app container on a development device. The tests follow a rule from
 * draft to stored list: a draft counts as edited only while it differs from the stored rule, and
 * it is stored by `save` or when its page is left. The router matters as much as the notifiers
 * here, so each test starts on the page of the rule at place 0.
 */
import { create } from "@bufbuild/protobuf";
import { afterEach, beforeEach, expect, it } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { activeBreakpointNotifierProvider } from "../../../core/router/adaptive_layout/active_breakpoint_notifier.ts";
import { type GoRouterNotifer, goRouterNotiferProvider } from "../../../core/router/go_router_notifer.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { Outbound, RuleSchema } from "../../../korvanecore/generated/config/route_rule_pb.ts";
import { rulesNotifierProvider } from "../data/rules_notifier.ts";
import { genericListNotifierProvider } from "./generic_list_notifier.ts";
import { isRuleEditedProvider, ruleNotifierProvider } from "./rule_notifier.ts";

let device: DevelopmentDevice;
let app: ProviderContainer;
let router: GoRouterNotifer;
beforeEach(async () => {
  device = createDevice();
  app = await startForTest(device.connect());
  for (const gate of [Preferences.introCompleted, Preferences.loggedIn]) await app.read(gate.notifier).update(true);
  app.read(activeBreakpointNotifierProvider.notifier).update("mobile");
  router = app.read(goRouterNotiferProvider.notifier);
  router.go("rule", { orderId: "0" });
});
afterEach(() => device.close());

it("edits a copy of the rule, and knows when there is nothing to save", async () => {
  // The listener keeps the notifier in use, so that the name read next is the one that `save`
  // stores.
  app.listen(ruleNotifierProvider(null), () => {});
  const { name } = await app.read(ruleNotifierProvider(null).future);
  // The number is 1000 plus a random one below 9000, hence 1000 to 9999.
  expect(name).toMatch(/^Rule [1-9]\d{3}$/);
  // A new rule is put first, so from here on it is the rule at place 0.
  await app.read(ruleNotifierProvider(null).notifier).save();

  const isEdited: boolean[] = [];
  app.listen(isRuleEditedProvider(0), (_, next) => isEdited.push(next));
  const rule = app.read(ruleNotifierProvider(0).notifier);
  await app.read(ruleNotifierProvider(0).future);
  rule.update("outbound", Outbound.block);
  // New rules start as `direct`, so this undoes the edit and the rule counts as unedited again
  // without a save.
  rule.update("outbound", Outbound.direct);

  const list = genericListNotifierProvider({ orderId: 0, ruleEnum: "domain" });
  app.listen(list, () => {});
  const domains = app.read(list.notifier);
  // The second `b` is refused, which leaves `a, b, c`. Below, `c` is refused for place 0 as it is
  // already there, `d` replaces `b`, and removing place 0 leaves `d, c`.
  for (const domain of ["a", "b", "b", "c"]) domains.add(domain);
  domains.update(0, "c");
  domains.update(1, "d");
  domains.remove(0);
  expect(app.read(list)).toEqual(["d", "c"]);
  const stored = async () => (await app.read(rulesNotifierProvider.future))[0];
  // The rule's page is still open, so the new domains are only in the draft.
  expect(await stored()).toMatchObject({ name, enabled: true, domains: [] });

  await rule.save();
  expect(await stored()).toMatchObject({ name, domains: ["d", "c"] });
  domains.reset();
  await rule.save();
  // Three pairs: the outbound changed and changed back, the domains filled and saved, the domains
  // emptied and saved.
  expect(isEdited).toEqual([true, false, true, false, true, false]);
});

it("says nothing when a rule is left as it was", async () => {
  app.listen(ruleNotifierProvider(0), () => {});
  await app.read(ruleNotifierProvider(0).future);
  const toasts: unknown[] = [];
  app.read(inAppNotificationControllerProvider).toasts.subscribe((toast) => toasts.push(toast));
  await new Promise((resolve) => setTimeout(resolve, 50));
  router.goBranch(0, { toInitialLocation: false });
  await new Promise((resolve) => setTimeout(resolve, 50));
  // Leaving the page does reach the saving code, but it stops at the comparison with the stored
  // rule, before any toast.
  expect(toasts).toEqual([]);
});

it("stores a changed rule as soon as another page than the rule's own is in sight", async () => {
  await app.read(rulesNotifierProvider.notifier).addRule(create(RuleSchema));
  app.listen(isRuleEditedProvider(0), () => {});
  await app.read(ruleNotifierProvider(0).future);
  const stored: unknown[] = [];
  app.listen(rulesNotifierProvider, (_, { value }) => stored.push([value?.[0]?.outbound, value?.[0]?.domains.length]));
  const rule = app.read(ruleNotifierProvider(0).notifier);
  // The domain list has the same `orderId`, so opening it stores nothing; leaving for branch 0
  // stores `[block, 1]`. The change made there is stored at once as `[block, 0]`. Back on branch
  // 1, the last two changes wait until the routing options open, and are stored together as
  // `[direct, 2]`.
  const steps = [
    () => rule.update("outbound", Outbound.block),
    () => router.go("genericList", { orderId: "0", ruleEnum: "domain" }),
    () => rule.update("domains", ["a"]),
    () => router.goBranch(0, { toInitialLocation: false }),
    () => rule.update("domains", []), // a dialog was still open
    () => router.goBranch(1, { toInitialLocation: false }),
    () => rule.update("outbound", Outbound.direct),
    () => router.back(),
    () => rule.update("domains", ["b", "c"]),
    () => router.go("routingOptions"),
  ];
  for (const step of steps) {
    step();
    await new Promise((resolve) => setTimeout(resolve));
  }
  // Storing goes on after the last step, so the result is polled for.
  await expect
    .poll(() => stored)
    .toEqual([
      [Outbound.block, 1],
      [Outbound.block, 0],
      [Outbound.direct, 2],
    ]);
});
