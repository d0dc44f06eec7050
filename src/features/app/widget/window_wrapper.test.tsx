import { throwError } from "rxjs";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { renderForTest } from "../../../../testing/render_for_test.tsx";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { PlatformError } from "../../../core/platform/platform_error.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { appSeen, seeLifecycle, windowFocused } from "../../../core/widget/motion/ambient_motion.ts";
import { WindowWrapper } from "./window_wrapper.tsx";

let device: DevelopmentDevice;
let app: ProviderContainer;
beforeEach(async () => {
  device = createDevice();
  app = await startForTest(device.connect());
  seeLifecycle("resumed");
});
afterEach(async () => {
  vi.useRealTimers();
  app.dispose();
  await device.close();
});

const show = () => renderForTest(app, <WindowWrapper>the app</WindowWrapper>);

it("knows whether the window is seen and has the focus", async () => {
  show();
  for (const [event, isSeen, isFocused] of [
    ["blur", true, false],
    ["minimize", false, false],
    ["restore", true, false],
    ["minimize", false, false],
    ["focus", true, true],
  ] as const) {
    device.window.send(event);
    await expect.poll(() => [appSeen.value, windowFocused.value]).toEqual([isSeen, isFocused]);
  }
});

it("remembers the size and the place that the window had while it was not maximised", async () => {
  const { windowMaximized, windowSize, windowPosition } = Preferences;
  const stored = () => [app.read(windowMaximized), app.read(windowSize), app.read(windowPosition)].join(" ");
  show();
  device.window.send("moved", { size: [800, 600], position: [-20, 30] });
  await expect.poll(stored).toBe("false 800,600 -20,30");
  device.window.send("maximize", { size: [1920, 1080], position: [0, 0] });
  await expect.poll(stored).toBe("true 800,600 -20,30");
  device.window.send("unmaximize", { size: [700, 500], position: [5, 6] });
  await expect.poll(stored).toBe("false 700,500 5,6");
});

it("hides a window that is closed before the first page, whatever the user chose", async () => {
  await app.read(Preferences.actionAtClose.notifier).update("exit");
  show();
  device.window.send("close");
  await expect.poll(() => device.window.state.isVisible).toBe(false);
  expect(device.window.state.isDestroyed).toBe(false);
});

it("does without a device's desktop", () => {
  const unknown = () => throwError(() => new PlatformError("unknown_method", "the device has no desktop"));
  Object.assign(device.window.desktop, { windowEvents: unknown, trayEvents: unknown });
  vi.useFakeTimers();
  expect(show().container).toHaveTextContent("the app");
  expect(() => vi.runOnlyPendingTimers()).not.toThrow(); // a stream's unheard error is thrown from a timer
});
