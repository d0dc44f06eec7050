import { fireEvent, screen } from "@testing-library/react";
import { afterAll, expect, test, vi } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { renderForTest } from "../../../core/start_up/render_for_test.tsx";
import { startForTest } from "../../../core/start_up/start_for_test.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { valueOrThrow } from "../../../core/utils/result.ts";
import { goBack } from "../../../core/widget/back.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { reconnectProvider } from "../../connection/notifier/reconnect.ts";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { profileRepositoryProvider } from "../../profile/data/profile_repository.ts";
import { KeepTopChoices } from "./keep_top_choices.tsx";
import type { KeepTopState } from "./keep_top_state.ts";

const device = createDevice();
afterAll(() => device.close());

const state = { mode: "top", eligible: 30, running: 5, kept: 5 } as KeepTopState;

function Choices() {
  const { value: profile } = useWatch(activeProfileProvider);
  return profile && <KeepTopChoices profile={profile} proxies={[]} countries={() => [["SE", 9]]} state={state} />;
}

test("what is ticked in a menu is stored once, when the menu closes", async () => {
  const reconnect = vi.fn(async () => {});
  const app = await startForTest(device.connect(), [
    reconnectProvider.overrideWith(() => ({ build: () => reconnect })),
  ]);
  await app.read(korvaneCoreServiceProvider).setup();
  valueOrThrow(await (await app.read(profileRepositoryProvider.future)).addLocal("trojan://s@vpn.example:443#A"));
  const countries = () => app.read(activeProfileProvider).value?.userOverride?.keepTopCountries;
  renderForTest(app, <Choices />);
  fireEvent.click(await screen.findByLabelText("Region"));
  fireEvent.click(screen.getByText("Sweden"));
  fireEvent.click(screen.getByText("Germany"));
  expect(countries()).toBeUndefined();
  goBack();
  await vi.waitFor(() => expect(countries()).toEqual(["SE", "DE"]));
  expect(reconnect).toHaveBeenCalledOnce();

  fireEvent.click(await screen.findByLabelText("Region Sweden Germany"));
  fireEvent.click(screen.getByText("Any region"));
  await vi.waitFor(() => expect(countries()).toEqual([]));
  app.dispose();
});
