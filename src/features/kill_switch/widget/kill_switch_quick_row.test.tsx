import { act, screen } from "@testing-library/react";
import { afterAll, afterEach, expect, test, vi } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { renderForTest } from "../../../../testing/render_for_test.tsx";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { appSeen } from "../../../core/widget/motion/ambient_motion.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { KillSwitchQuickRow } from "./kill_switch_quick_row.tsx";

const device = createDevice();
afterAll(() => device.close());
afterEach(() => {
  vi.useRealTimers();
  appSeen.next(true);
});

/** Around the drawn switch. */
const row = () => screen.queryAllByRole("switch")[0];

test("the row is there while the kill switch is on or wanted, and tells what it does while it is on", async () => {
  const app = await startForTest(device.connect());
  const { killSwitch, killSwitchInQuickSettings } = ConfigOptions;
  renderForTest(app, <KillSwitchQuickRow />);
  expect(row()).toBeUndefined();

  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
  await act(() => app.read(killSwitch.notifier).update(true));
  expect(row()).toBeChecked();
  /** The one that isn't on its way out. */
  const tip = () => screen.getAllByText(/Nothing gets|Hold the|VPN mode/).at(-1)?.textContent;
  const tips = [tip()];
  for (let i = 0; i < 3; i++) {
    act(() => vi.advanceTimersByTime(5000));
    tips.push(tip());
  }
  expect(tips).toEqual([
    "Nothing gets out around the VPN",
    "Hold the connect button to stop",
    "VPN mode, strict routes, no region bypass",
    "Nothing gets out around the VPN",
  ]);
  appSeen.next(false);
  act(() => vi.advanceTimersByTime(5000));
  expect(tip()).toBe(tips[3]);

  await act(() => app.read(killSwitchInQuickSettings.notifier).update(true));
  await act(() => app.read(killSwitch.notifier).update(false));
  expect(row()).not.toBeChecked();
  expect(screen.getByText("No leaks, even if the VPN drops")).toBeVisible();
  await act(() => app.read(killSwitchInQuickSettings.notifier).update(false));
  expect(row()).toBeUndefined();
});
