import { act, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { renderForTest } from "../../../../testing/render_for_test.tsx";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { appSeen } from "../../../core/widget/motion/ambient_motion.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { KillSwitchHero } from "./kill_switch_hero.tsx";
import { KillSwitchQuickRow } from "./kill_switch_quick_row.tsx";
import { KillSwitchSection } from "./kill_switch_section.tsx";

let device: DevelopmentDevice;
beforeEach(() => {
  device = createDevice();
});
afterEach(async () => {
  vi.useRealTimers();
  appSeen.next(true);
  await device.close();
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

test.each([false, true])("nothing promises to keep all in once sites may go around the VPN; on: %s", async (isOn) => {
  const app = await startForTest(device.connect());
  const { killSwitch, killSwitchInQuickSettings, killSwitchCustomRouting } = ConfigOptions;
  await app.read(killSwitchInQuickSettings.notifier).update(true);
  await app.read(killSwitchCustomRouting.notifier).update(true);
  await app.read(killSwitch.notifier).update(isOn);
  renderForTest(app, [<KillSwitchQuickRow key="1" />, <KillSwitchSection key="2" />, <KillSwitchHero key="3" />]);
  expect(screen.queryAllByText(/VPN mode, strict routes, your routing rules/)).toHaveLength(isOn ? 3 : 0);
  expect(screen.queryByText(/Nothing|only leave|nothing leaves|No leaks/)).toBeNull();
});
