import { act, fireEvent, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../../host/device/create_device.ts";
import { renderForTest } from "../../../../../testing/render_for_test.tsx";
import { startForTest } from "../../../../../testing/start_for_test.ts";
import { stub } from "../../../../../testing/stub.ts";
import { dialogNotifierProvider } from "../../../../core/router/dialog/dialog_notifier.ts";
import type { ProviderContainer } from "../../../../core/state/container.ts";
import { failure, success } from "../../../../core/utils/result.ts";
import { serviceRunningProvider } from "../../../connection/notifier/service_running.ts";
import { ConfigOptions } from "../../../settings/data/config_options.ts";
import { proxyRepositoryProvider } from "../../data/proxy_repository.ts";

const clearSpeedTests = vi.fn();
let device: DevelopmentDevice;
let app: ProviderContainer;
beforeEach(async () => {
  device = createDevice();
  app = await startForTest(device.connect(), [
    stub(proxyRepositoryProvider, () => ({ clearSpeedTests })),
    stub(serviceRunningProvider, () => true),
  ]);
  renderForTest(app);
});
afterEach(async () => {
  app.dispose();
  await device.close();
});

test.each([
  [["Both", "10 MB", "All 30", "Start test"], true, ["both", 10, 0]],
  [["Download", "5", "Start test"], true, ["download", 1, 5]],
  [["Both", "10 MB", "5", "Cancel"], false, ["upload", 1, 20]],
])("after taps on %j tests start: %s, and %j is stored", async (taps, isStarted, stored) => {
  const answer = app.read(dialogNotifierProvider).showSpeedTest({ count: 30, start: true });
  for (const text of taps) fireEvent.click(await screen.findByText(text));
  expect(await answer).toBe(isStarted);
  const { speedTestDirection, uploadTestSize, uploadTestLimit } = ConfigOptions;
  expect([app.read(speedTestDirection), app.read(uploadTestSize), app.read(uploadTestLimit)]).toEqual(stored);
});

test("the saved results are called cleared only when the core has cleared them", async () => {
  clearSpeedTests.mockResolvedValueOnce(failure("no core")).mockResolvedValueOnce(success());
  void app.read(dialogNotifierProvider).showSpeedTest({ start: false });
  const button = await screen.findByText("Clear saved results");
  await act(async () => fireEvent.click(button));
  expect(button).toHaveTextContent("Clear saved results");
  await act(async () => fireEvent.click(button));
  expect(button).toHaveTextContent("Cleared");
});
