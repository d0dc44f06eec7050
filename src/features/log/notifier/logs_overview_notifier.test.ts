/*
 * Logs through real loggers into the shared ring and checks which messages the notifier shows. A
 * listener keeps the notifier alive as an open page would, and `leave` ends that so that a test
 * can open it afresh. Time is moved by hand, since the notifier looks for new records only every
 * 400 ms.
 */
import { afterAll, afterEach, beforeEach, expect, test, vi } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { logRing } from "../../../core/logger/log_ring.ts";
import { loggerOf } from "../../../core/logger/logger.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { type LogsOverviewNotifier, logsOverviewNotifierProvider } from "./logs_overview_notifier.ts";

const device = createDevice();
const core = loggerOf("core.singbox");
let app: ProviderContainer;
let logs: LogsOverviewNotifier;
let leave: () => void;
let draws = 0;

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
  app = await startForTest(device.connect());
  // The ring belongs to the module and not to the app, so it still holds records of earlier tests
  // and of the start. It must be emptied before `open`, which takes the first view of it.
  logRing.clear();
  open();
});
afterEach(() => {
  app.dispose();
  vi.useRealTimers();
});
afterAll(() => device.close());

function open() {
  leave = app.listen(logsOverviewNotifierProvider, () => draws++);
  logs = app.read(logsOverviewNotifierProvider.notifier);
}
const shown = () => logs.state.logs.map(({ message }) => message);

test("the page follows the log while it is seen and not paused", () => {
  core.warning("1");
  expect(shown()).toEqual([]);
  vi.advanceTimersByTime(400);
  expect(shown()).toEqual(["1"]);
  // Ten looks without a new record must not draw. The notifier treats every new state as
  // different, so only its comparison of the ring's change count prevents that.
  draws = 0;
  vi.advanceTimersByTime(4000);
  expect(draws).toBe(0);

  logs.pause();
  core.warning("2");
  // Coming back into view normally refreshes at once, but must not do so during a pause.
  logs.setVisible(false);
  logs.setVisible(true);
  vi.advanceTimersByTime(400);
  expect(shown()).toEqual(["1"]);
  logs.resume();
  expect(shown()).toEqual(["1", "2"]);

  // While hidden, the looks go by without effect. Showing the page again catches up immediately,
  // without waiting for the next one.
  logs.setVisible(false);
  core.warning("3");
  vi.advanceTimersByTime(400);
  expect(shown()).toEqual(["1", "2"]);
  logs.setVisible(true);
  expect(shown()).toEqual(["1", "2", "3"]);
});

test("level and category are remembered, the text is not", async () => {
  core.info("core");
  loggerOf("boot.bootstrap").info("boot");
  loggerOf("boot.bootstrap").info("Boot");
  await logs.filterLevel("INFO");
  await logs.filterCategory("boot");
  expect(shown()).toEqual(["boot", "Boot"]);
  logs.filterText("B");
  expect(shown()).toEqual(["Boot"]);

  // Without a listener the notifier is given up, and one turn of the microtask queue lets that
  // happen. The next `open` builds a new one, which reads level and category from the preferences
  // and starts with an empty text.
  leave();
  await Promise.resolve();
  open();
  expect(shown()).toEqual(["boot", "Boot"]);
  await logs.filterCategory(null);
  expect(shown()).toEqual(["core", "boot", "Boot"]);
});
