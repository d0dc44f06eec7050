/*
 * Renders the choices over a real profile repository on a test device and checks what the menus
 * store. Only the reconnect is stubbed, so that the tests can count how often a change asks for
 * it. `show` starts the app and adds the profile, the tests tap through the menus, and `stored`
 * reads the resulting override back.
 */
import { fireEvent, screen } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { renderForTest } from "../../../../testing/render_for_test.tsx";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { stub } from "../../../../testing/stub.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { valueOrThrow } from "../../../core/utils/result.ts";
import { goBack } from "../../../core/widget/focus/back.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { reconnectProvider } from "../../connection/notifier/reconnect.ts";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { profileRepositoryProvider } from "../../profile/data/profile_repository.ts";
import type { UserOverride } from "../../profile/model/user_override.ts";
import { KeepTopChoices } from "./keep_top_choices.tsx";
import type { KeepTopState } from "./keep_top_state.ts";

/**
 * The mode is fixed, so the pill reads "Top 5" whatever the profile holds. With 30 eligible
 * proxies the menu offers 3, 5, 10 and 20.
 */
const state = { mode: "top", eligible: 30, running: 5, kept: 5 } as KeepTopState;
/**
 * Two protocols are needed for the "Protocol" pill to appear; a single kind would hide it.
 */
const proxies = ["vless", "trojan"].map((type) => ({ tag: type, type, transport: "tcp" }));

/**
 * Watches the active profile, so that the pills get the stored choice after each save.
 */
function Choices() {
  const { value: profile } = useWatch(activeProfileProvider);
  return profile && <KeepTopChoices profile={profile} proxies={proxies} countries={() => [["SE", 9]]} state={state} />;
}

async function show(choices: UserOverride | null = null) {
  const device = createDevice();
  const reconnect = vi.fn(async () => {});
  const app = await startForTest(device.connect(), [stub(reconnectProvider, () => reconnect)]);
  // Registered before the setup, so that the app and the device are also closed when a later step
  // fails. The app goes first, as it is connected to the device.
  onTestFinished(() => {
    app.dispose();
    return device.close();
  });
  await app.read(korvaneCoreServiceProvider).setup();
  const profiles = await app.read(profileRepositoryProvider.future);
  valueOrThrow(await profiles.addLocal("trojan://s@vpn.example:443#A", choices));
  renderForTest(app, <Choices />);
  return { reconnect, stored: () => app.read(activeProfileProvider).value?.userOverride };
}

test("what is ticked in a menu is stored once, when the menu closes", async () => {
  const { reconnect, stored } = await show();
  const countries = () => stored()?.keepTopCountries;
  fireEvent.click(await screen.findByLabelText("Region"));
  fireEvent.click(screen.getByText("Sweden"));
  fireEvent.click(screen.getByText("Germany"));
  // Both ticks are only a draft so far.
  expect(countries()).toBeUndefined();
  goBack();
  await vi.waitFor(() => expect(countries()).toEqual(["SE", "DE"]));
  // Two ticks, one save, one reconnect.
  expect(reconnect).toHaveBeenCalledOnce();

  fireEvent.click(await screen.findByLabelText("Region Sweden Germany"));
  // Needs no `goBack`: choosing this entry is expected to close the menu by itself, which stores
  // the draft.
  fireEvent.click(screen.getByText("Any region"));
  // "Any region" is stored as an empty list, not as a missing one.
  await vi.waitFor(() => expect(countries()).toEqual([]));
});

test.each([
  ["Top 5", "5", { keepTop: 5 }],
  ["Protocol", "VLESS", { keepTop: -1, keepTopProtocols: ["vless"] }],
  ["Region", "Sweden", { keepTop: -1, keepTopCountries: ["SE"] }],
])("with all proxies picked by hand, the menu of %s and its entry %s take effect", async (menu, entry, choices) => {
  // The profile starts with a hand-picked tag and with DE. The new choice has to replace both: for
  // "Region" the result is SE alone, and not DE with SE.
  const { stored } = await show({ keepTags: ["A § 1"], keepTopCountries: ["DE"] });
  fireEvent.click(await screen.findByRole("button", { name: menu }));
  fireEvent.click(screen.getByText(entry));
  goBack();
  await vi.waitFor(() => expect(stored()).toMatchObject(choices));
  expect(stored()).not.toHaveProperty("keepTags");
  // Choosing a count or a protocol may leave no list of countries at all, hence the fallback.
  expect(stored()?.keepTopCountries ?? []).not.toContain("DE");
});
