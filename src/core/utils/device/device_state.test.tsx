import { act, renderHook, waitFor } from "@testing-library/react";
import type { ReactNode } from "react";
import { afterAll, expect, it } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { stub } from "../../../../testing/stub.ts";
import { platformProvider } from "../../platform/platform_provider.ts";
import { ProviderContainer } from "../../state/container.ts";
import { ProviderScope } from "../../state/react.tsx";
import { appLifecycleProvider } from "./app_lifecycle.ts";
import { lowBatteryProvider, useLowBattery } from "./low_battery.ts";
import { PlatformUtils } from "./platform_utils.ts";

const device = createDevice();
afterAll(() => device.close());
const platform = device.connect();
const container = new ProviderContainer({
  overrides: [stub(platformProvider, () => platform)],
});

it.each([
  { level: 5, discharging: true, isLow: false },
  { level: 4, discharging: true, isLow: true },
  { level: 3, discharging: false, isLow: false },
  { level: 0, discharging: true, isLow: false },
])("tells a battery that runs out: $level %, discharging $discharging", async ({ isLow, ...battery }) => {
  const wrapper = ({ children }: { children: ReactNode }) => (
    <ProviderScope container={container}>{children}</ProviderScope>
  );
  const { result } = renderHook(useLowBattery, { wrapper });
  await waitFor(() => expect(container.read(lowBatteryProvider).kind).toBe("data"));
  act(() => device.switches.turn({ battery }));
  expect(result.current).toBe(isLow);
});

it("goes by the page's visibility until the device reports whether the app is in front", async () => {
  container.listen(appLifecycleProvider, () => {});
  const states = [container.read(appLifecycleProvider).value];
  device.switches.turn({ lifecycle: "paused" });
  states.push(container.read(appLifecycleProvider).value);
  expect(states).toEqual(["resumed", "paused"]);
});

it("knows a foldable once the device was asked", async () => {
  device.switches.turn({ foldable: true });
  expect(container.read(PlatformUtils.foldable)).toBe(false);
  await PlatformUtils.readFormFactor(container);
  expect(container.read(PlatformUtils.foldable)).toBe(true);
});
