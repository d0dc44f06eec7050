import { screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { afterAll, expect, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { renderForTest } from "../../../../testing/render_for_test.tsx";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import QuickSettingsEditor from "./quick_settings_editor.tsx";

const device = createDevice();
afterAll(() => device.close());

test("the chosen settings are stored in their own order, without what is unknown", async () => {
  const app = await startForTest(device.connect());
  const chosen = () => app.read(Preferences.quickSettingsItems);
  await app.read(Preferences.quickSettingsItems.notifier).update(["apps", "nonsense", "mode"]);
  renderForTest(app, <QuickSettingsEditor close={() => {}} />);
  const user = userEvent.setup();
  await user.click(screen.getByText("IPv6"));
  await waitFor(() => expect(chosen()).toEqual(["mode", "ipv6", "apps"]));
  await user.click(screen.getByText("Service mode"));
  await waitFor(() => expect(chosen()).toEqual(["ipv6", "apps"]));
  await user.click(screen.getByText("Kill switch"));
  await waitFor(() => expect(app.read(ConfigOptions.killSwitchInQuickSettings)).toBe(true));
  expect(chosen()).toEqual(["ipv6", "apps"]);
});
