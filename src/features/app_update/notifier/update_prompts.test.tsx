import { fireEvent, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { renderForTest } from "../../../../testing/render_for_test.tsx";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { localePreferencesProvider } from "../../../core/localization/locale_preferences.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import AboutPage from "../../about/overview/about_page.tsx";
import { AppUpdateStateAvailable } from "../model/app_update_state.ts";
import { AppUpdateNotifier, appUpdateNotifierProvider } from "./app_update_notifier.ts";
import { storePromptProvider } from "./update_prompts.ts";
import { upgraderProvider } from "./upgrader.ts";

let device: DevelopmentDevice;
let app: ProviderContainer;
beforeEach(() => {
  device = createDevice();
});
afterEach(async () => {
  vi.unstubAllEnvs();
  app.dispose();
  await device.close();
});

async function start(release: string, storeVersion: string | null) {
  vi.stubEnv("VITE_RELEASE", release);
  device.switches.turn({ storeVersion });
  app = await startForTest(device.connect());
}

it("offers the store's newer version in the app's language, and opens the listing", async () => {
  await start("googlePlay", "99.1");
  await app.read(localePreferencesProvider.notifier).changeLocale("de");
  renderForTest(app);
  app.read(storePromptProvider);
  const update = await screen.findByText("Jetzt aktualisieren", {}, { timeout: 30_000 });
  expect(screen.getByRole("dialog")).toHaveTextContent("Neue Version 99.1");
  fireEvent.click(update);
  await expect.poll(() => device.recorded.openedScreens).toEqual(["store_listing"]);
});

it.each([
  ["general", "99.1"],
  ["appStore", "99.1"],
  ["googlePlay", "0"],
  ["googlePlay", null],
])("has nothing to offer in the release %s when the store has %s", async (release, storeVersion) => {
  await start(release, storeVersion);
  expect(await app.read(upgraderProvider)?.newerVersion()).toBeFalsy();
});

it("offers on the about page what an update check finds", async () => {
  const newVersion = { version: "99.1", url: "https://korvane.example/releases/99.1" };
  class FindingNotifier extends AppUpdateNotifier {
    find() {
      this.state = new AppUpdateStateAvailable("available", newVersion);
    }
  }
  const check = new FindingNotifier();
  app = await startForTest(device.connect(), [appUpdateNotifierProvider.overrideWith(() => check)]);
  renderForTest(app, <AboutPage />);
  check.find();
  fireEvent.click(await screen.findByText("Update now", {}, { timeout: 30_000 }));
  await expect.poll(() => device.recorded.openedLinks).toEqual([newVersion.url]);
});
