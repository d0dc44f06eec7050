import { afterAll, expect, test, vi } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { ConnectionForTest } from "../../../../testing/connection_for_test.ts";
import { statsNotifierProvider } from "../../stats/notifier/stats_notifier.ts";
import { storeReviewProvider } from "./store_review.ts";

const device = createDevice();
device.scenarios.speed = 100;
const its = new ConnectionForTest(device.connect());
afterAll(async () => {
  vi.useRealTimers();
  its.app.dispose();
  await device.close();
});

test("a review is asked for once, after five minutes and as many megabytes, when the store can ask", async () => {
  vi.useFakeTimers({ toFake: ["performance"] });
  await its.load();
  await its.addProfile("Home");
  its.app.listen(storeReviewProvider, () => {});
  const received = () => Number(its.app.read(statsNotifierProvider).value?.downlinkTotal);
  const receiveMore = async () => {
    const before = received() || 0;
    await expect.poll(received).toBeGreaterThan(before + 6 * 2 ** 20);
  };
  const reviews = () => device.recorded.openedScreens.length;

  await its.tap();
  await receiveMore();
  expect(reviews()).toBe(0);
  device.switches.turn({ lifecycle: "paused" });
  vi.advanceTimersByTime(300_000);
  await receiveMore();
  expect(reviews()).toBe(0);
  device.switches.turn({ lifecycle: "resumed" });
  await receiveMore();
  expect(reviews()).toBe(1);

  await its.tap();
  expect(received()).toBe(0);
  await its.tap();
  await expect.poll(() => its.status?.name).toBe("connected");
  vi.advanceTimersByTime(300_000);
  await receiveMore();
  expect(reviews()).toBe(1);
});
