import { act, fireEvent, render, screen, waitFor } from "@testing-library/react";
import { afterAll, afterEach, beforeEach, expect, test, vi } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { ProviderScope } from "../../../core/state/react.tsx";
import { appSeen } from "../../../core/widget/motion/ambient_motion.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { ChainQuickToggle } from "./chain_quick_toggle.tsx";

const device = createDevice();
const app = await startForTest(device.connect());
await app.read(Preferences.warpConsentGiven.notifier).update(true);
await app.read(Preferences.psiphonConsentGiven.notifier).update(true);
afterAll(() => device.close());

beforeEach(() => app.read(ConfigOptions.chainStatus.notifier).update("extraSecurity"));
afterEach(() => vi.useRealTimers());

const open = () =>
  render(
    <ProviderScope container={app}>
      <ChainQuickToggle type="extraSecurity" />
      <ChainQuickToggle type="unblocker" />
    </ProviderScope>,
  );

const tap = (label: string) => fireEvent.click(screen.getByLabelText(label));
const pick = (entry: string) => fireEvent.click(screen.getByRole("menuitemradio", { name: entry }));
const nowOn = (hop: string) => waitFor(() => expect(app.read(ConfigOptions.chainStatus)).toBe(hop));

test("a hop is turned on and off without a word about the other one, unless it takes its place", async () => {
  open();
  tap("Proxy unblocker: Off");
  pick("Turn off");
  await nowOn("extraSecurity");
  tap("Proxy unblocker");
  await nowOn("unblocker");
  expect(await screen.findByLabelText("Extra security: Off")).toBeVisible();
  tap("Proxy unblocker: Psiphon");
  pick("WARP");
  expect(await screen.findByLabelText("Proxy unblocker: WARP")).toBeVisible();
  tap("Proxy unblocker");
  await nowOn("off");
});

test("who taps twice is asked once for an engine's terms", () => {
  const ask = vi.spyOn(app.read(dialogNotifierProvider), "askChainConsent").mockResolvedValue(false);
  open();
  tap("Proxy unblocker");
  tap("Proxy unblocker");
  expect(ask).toHaveBeenCalledTimes(1);
  tap("Proxy unblocker: Off");
  const warp = screen.getByRole("menuitemradio", { name: "WARP" });
  fireEvent.click(warp);
  fireEvent.click(warp);
  expect(ask).toHaveBeenCalledTimes(2);
  ask.mockRestore();
});

test("the tips on a hop that is on wait for someone who reads them", async () => {
  vi.useFakeTimers();
  open();
  const second = "Your VPN provider can't see your traffic";
  const later = () => act(() => vi.advanceTimersByTime(5000));
  screen.getByText("Your IP is set by WARP");
  act(() => appSeen.next(false));
  later();
  expect(screen.queryByText(second)).toBeNull();
  act(() => appSeen.next(true));
  later();
  screen.getByText(second);
});
