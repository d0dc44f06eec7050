/*
 * Renders the chain page on a development device and checks that its levels follow the active
 * profile and keep their options apart.
 */
import { fireEvent, screen, waitFor, within } from "@testing-library/react";
import { afterAll, expect, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { renderForTest } from "../../../../testing/render_for_test.tsx";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { profileDataSourceProvider } from "../../profile/data/profile_dao.ts";
import { ConfigOptions } from "../data/config_options.ts";
import ChainOptionsPage from "./chain_options_page.tsx";

const device = createDevice();
afterAll(() => device.close());

test("each level of the chain has its own options, those of the engine that its hop runs on", async () => {
  const app = await startForTest(device.connect());
  // Given beforehand, so that choosing Psiphon below goes straight through without a question
  // about its terms.
  await app.read(Preferences.psiphonConsentGiven.notifier).update(true);
  const profiles = app.read(profileDataSourceProvider);
  await profiles.insert({ id: "1", name: "Berlin", type: "local", active: true, lastUpdate: new Date() });
  renderForTest(app, <ChainOptionsPage />);
  // Searches within one level only, as the two hops are built from the same rows and could show
  // the same texts.
  const level = (name: string) => within(screen.getByRole("region", { name }));

  await level("Main profile").findByText("Berlin");
  // The page is already open, so the row has to follow the database without a new render by the
  // test.
  await profiles.deleteById("1");
  await level("Main profile").findByText("Add a profile first to use Chain");

  level("Extra security").getByText("Tunnel");
  fireEvent.click(level("Extra security").getByLabelText("Extra security: Off"));
  fireEvent.click(screen.getByRole("menuitemradio", { name: "Psiphon" }));
  fireEvent.click(await level("Extra security").findByText("Select server region"));
  fireEvent.click(within(await screen.findByRole("dialog")).getByText("Japan (jp)"));
  await waitFor(() => expect(app.read(ConfigOptions.extraSecurityPsiphonRegion)).toBe("japan"));
  // Both hops can run on Psiphon, but each has a region of its own; the choice for one must not
  // reach the other.
  expect(app.read(ConfigOptions.unblockerPsiphonRegion)).toBe("auto");
});
