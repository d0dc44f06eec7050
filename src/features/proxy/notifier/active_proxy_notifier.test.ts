/*
 * Checks the way back from a bad choice of proxy, and the wait for a hop that hangs. The first
 * test drives the app against a simulated device, whose scenarios make things fail; the second
 * replaces the core's news with fixed stubs and moves a fake clock. Both follow the outcome
 * through the card's provider.
 */
import { create } from "@bufbuild/protobuf";
import { afterEach, expect, test, vi } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { ConnectionForTest } from "../../../../testing/connection_for_test.ts";
import { stub } from "../../../../testing/stub.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { ProviderContainer } from "../../../core/state/container.ts";
import { valueOrThrow } from "../../../core/utils/result.ts";
import { OutboundGroupListSchema } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { runningOptionsProvider } from "../../connection/data/running_options.ts";
import { Connected } from "../../connection/model/connection_status.ts";
import { connectionHealthProvider } from "../../connection/notifier/connection_health.ts";
import { connectionNotifierProvider } from "../../connection/notifier/connection_notifier.ts";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { profileRepositoryProvider } from "../../profile/data/profile_repository.ts";
import { proxyRepositoryProvider } from "../data/proxy_repository.ts";
import { activeProxyCardProvider } from "./active_proxy_card.ts";
import { activeProxyNotifierProvider } from "./active_proxy_notifier.ts";
import { mainOutboundsNotifierProvider } from "./main_outbounds_notifier.ts";

// The second test fakes the clock, which must not carry over into another test.
afterEach(() => void vi.useRealTimers());

test("a dead proxy that the user has picked can be left for the fastest", async () => {
  const device = createDevice();
  device.scenarios.speed = 100;
  const its = new ConnectionForTest(device.connect());
  await its.load();
  const { app } = its;
  const profiles = await app.read(profileRepositoryProvider.future);
  valueOrThrow(await profiles.addLocal("trojan://s@a.example:443#A\ntrojan://s@b.example:443#B"));
  // The profile becomes the active one in its own time, so the test waits for that before it
  // connects.
  await expect.poll(() => app.read(activeProfileProvider).value).toBeTruthy();
  const toasts: string[] = [];
  app.read(inAppNotificationControllerProvider).toasts.subscribe(({ message }) => toasts.push(message));
  app.listen(activeProxyCardProvider, () => {});
  const card = () => app.read(activeProxyCardProvider);

  device.scenarios.turn("picked-dead");
  await its.tap();
  await expect.poll(() => card()?.serverStep).toBe("connected");
  const main = app.read(mainOutboundsNotifierProvider).value?.items[0];
  // Takes a proxy that is no group and not the one in use, so that picking it is a real change and
  // makes the switch to the lowest available.
  const other = main?.items.find(({ isGroup, tag }) => !isGroup && tag !== card()?.server.tag);
  await app.read(proxyRepositoryProvider).selectProxy("select", other?.tag ?? "");
  await expect.poll(() => card()?.canSwitchToLowest).toBe(true);

  const proxy = app.read(activeProxyNotifierProvider.notifier);
  // With this scenario on, the choice is turned down, which has to end in one message and not in a
  // thrown error. Once it is off, the same call goes through.
  device.scenarios.turn("select-refused");
  await proxy.switchToLowest("select");
  expect(toasts).toEqual(["Couldn’t switch to this proxy. Try again."]);
  device.scenarios.turn("select-refused", false);
  await proxy.switchToLowest("select");
  await expect.poll(() => card()).toMatchObject({ name: "lowest", serverStep: "connected" });

  await its.tap();
  await expect.poll(card).toBeNull();
  app.dispose();
  await device.close();
});

test("a hop that hangs is called slow and in the end failed, although the core says nothing more", () => {
  // Has to come before the container is made, as the card takes its start from performance.now()
  // and waits with setTimeout.
  vi.useFakeTimers();
  const list = create(OutboundGroupListSchema, {
    items: [{ tag: "select", items: [{ tag: "A", urlTestDelay: 90 }] }],
  });
  const app = new ProviderContainer({
    overrides: [
      stub(mainOutboundsNotifierProvider, () => list),
      stub(connectionNotifierProvider, () => new Connected()),
      stub(runningOptionsProvider, () => ({ chainStatus: "extraSecurity" })),
    ],
  });
  const steps: unknown[] = [];
  app.listen(connectionHealthProvider, () => {});
  app.listen(activeProxyCardProvider, (_, card) =>
    steps.push([performance.now(), card?.hopStep, app.read(connectionHealthProvider)?.hopState]),
  );
  const start = performance.now();
  vi.advanceTimersByTime(100_000);
  // The list never changes, so both steps come from the card's own timers: one 15 seconds after
  // the start, the other 45 seconds later. Nothing follows in the remaining 40 seconds, since no
  // look is left.
  expect(steps).toEqual([
    [start + 15_000, "slow", "pending"],
    [start + 60_000, "failed", "failed"],
  ]);
});
