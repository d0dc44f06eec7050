import { act, fireEvent, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { renderForTest } from "../../../../testing/render_for_test.tsx";
import { stub } from "../../../../testing/stub.ts";
import { english } from "../../../core/localization/translations.ts";
import { translationsProvider } from "../../../core/localization/translations_provider.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { bottomSheetsNotifierProvider } from "../../../core/router/bottom_sheets/bottom_sheets_notifier.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { ProviderContainer } from "../../../core/state/container.ts";
import { ServiceLost } from "../../../singbox/model/connection_failure.ts";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { statsNotifierProvider } from "../../stats/notifier/stats_notifier.ts";
import { Connecting, type ConnectionStatus, Disconnected, Disconnecting } from "../model/connection_status.ts";
import { connectionHealthProvider } from "../notifier/connection_health.ts";
import { connectionNotifierProvider } from "../notifier/connection_notifier.ts";
import { ConnectionButton } from "./connection_button.tsx";

/** What the button asked for, by name. */
let asked: string[] = [];
const note = (name: string) => async () => {
  asked.push(name);
  return true;
};

function show(status: ConnectionStatus, { mustHold = false, hasProfile = true } = {}) {
  const app = new ProviderContainer({
    overrides: [
      stub(translationsProvider, () => english),
      connectionNotifierProvider.overrideWith(() => ({ build: () => status, toggleConnection: note("toggle") })),
      stub(connectionHealthProvider, () => null),
      stub(Preferences.reduceAnimations, () => false),
      stub(statsNotifierProvider, () => undefined),
      stub(activeProfileProvider, () => (hasProfile ? ({} as ProfileEntity) : null)),
      stub(ConfigOptions.killSwitchHoldToStop, () => mustHold),
      stub(inAppNotificationControllerProvider, () => ({ showInfoToast: note("toast") })),
      stub(bottomSheetsNotifierProvider, () => ({ showAddProfile: note("add") })),
      stub(dialogNotifierProvider, () => ({
        showNoActiveProfile: note("no profile"),
        showExperimentalFeatureNotice: async () => true,
        showCustomAlertFromErr: ({ type }: { type: string }) => note(type)(),
      })),
    ],
  });
  renderForTest(app, <ConnectionButton>{null}</ConnectionButton>);
}

const wait = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));

beforeEach(() => {
  vi.useFakeTimers();
  asked = [];
});
afterEach(() => {
  vi.useRealTimers();
});

test.each([
  ["Tap to connect", new Disconnected(), {}, ["toggle"]],
  ["Tap to connect", new Disconnected(), { hasProfile: false }, ["no profile", "add"]],
  ["Couldn't connect", new Disconnected(new ServiceLost()), {}, ["toggle"]],
  ["Error details", new Disconnected(new ServiceLost()), {}, ["The VPN service stopped"]],
  ["Connecting…", new Connecting(), {}, ["toggle"]],
  ["Connecting…", new Connecting(), { mustHold: true }, ["toast"]],
  ["Disconnecting…", new Disconnecting(), {}, []],
])("a tap on “%s” (%s, %o)", async (name, status, options, expected) => {
  show(status, options);
  fireEvent.click(screen.getByRole("button", { name }));
  await wait(0);
  expect(asked).toEqual(expected);
});

test("two quick taps without a profile ask for one once", async () => {
  show(new Disconnected(), { hasProfile: false });
  fireEvent.click(screen.getByRole("button"));
  fireEvent.click(screen.getByRole("button"));
  await wait(0);
  expect(asked).toEqual(["no profile", "add"]);
});

const finger = [
  (button: HTMLElement) => fireEvent.pointerDown(button, { button: 0 }),
  (button: HTMLElement) => {
    fireEvent.pointerUp(button);
    fireEvent.click(button, { detail: 1 });
  },
] as const;
const key = [
  (button: HTMLElement) => {
    fireEvent.keyDown(button, { key: "Enter" });
    fireEvent.keyDown(button, { key: "Enter", repeat: true });
  },
  (button: HTMLElement) => fireEvent.keyUp(button, { key: "Enter" }),
] as const;

test.each([
  ["finger", finger],
  ["key", key],
])("the kill switch has the button held until the ring is closed: by %s", async (_, [press, release]) => {
  show(new Connecting(), { mustHold: true });
  const button = screen.getByRole("button");
  const hold = async (milliseconds: number) => {
    asked = [];
    press(button);
    await wait(milliseconds);
    release(button);
    await wait(3000);
    return asked;
  };
  expect(await hold(100)).toEqual(["toast"]);
  expect(await hold(1400)).toEqual([]);
  expect(await hold(1600)).toEqual(["toggle"]);
});

test("a screen reader's long press is the hold, but not the one that a finger or a mouse causes", async () => {
  show(new Connecting(), { mustHold: true });
  const button = screen.getByRole("button");
  fireEvent.contextMenu(button, { button: 2 });
  fireEvent.pointerDown(button, { button: 0 });
  fireEvent.contextMenu(button);
  fireEvent.pointerUp(button);
  expect(asked).toEqual([]);
  fireEvent.contextMenu(button);
  expect(asked).toEqual(["toggle"]);
});
