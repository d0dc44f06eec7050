import { afterAll, expect, test } from "vitest";
import { createDevice } from "../../../host/device/create_device.ts";
import { stub } from "../../../testing/stub.ts";
import { platformProvider } from "../platform/platform_provider.ts";
import { Preferences } from "../preferences/preferences.ts";
import { sharedPreferencesProvider } from "../preferences/shared_preferences.ts";
import { ProviderContainer } from "../state/container.ts";
import { hapticServiceProvider } from "./haptic_service.ts";

const device = createDevice();
afterAll(() => device.close());

test("the device answers a touch until the user switches that off", async () => {
  const platform = device.connect();
  const container = new ProviderContainer({
    overrides: [stub(platformProvider, () => platform)],
  });
  await container.read(sharedPreferencesProvider.future);
  await container.read(hapticServiceProvider).lightImpact();
  await container.read(Preferences.hapticFeedback.notifier).update(false);
  await container.read(hapticServiceProvider).heavyImpact();
  expect(device.recorded.haptics).toEqual(["light"]);
});
