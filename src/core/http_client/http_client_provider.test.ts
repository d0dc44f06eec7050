import { afterAll, expect, test } from "vitest";
import { createDevice } from "../../../host/device/create_device.ts";
import { startForTest } from "../../../testing/start_for_test.ts";
import { ConfigOptions } from "../../features/settings/data/config_options.ts";
import { httpClientProvider } from "./http_client_provider.ts";

const device = createDevice();
afterAll(() => device.close());

test("the client follows the local proxy's port and password", async () => {
  const app = await startForTest(device.connect());
  const proxy = () => {
    const { proxyPort, proxySecret } = app.read(httpClientProvider);
    return [proxyPort, proxySecret];
  };
  await app.read(ConfigOptions.lanSharingPassword.notifier).update("secret");
  expect(proxy()).toEqual([12334, ""]);
  await app.read(ConfigOptions.localProxyAuth.notifier).update(true);
  await app.read(ConfigOptions.mixedPort.notifier).update(20_000);
  expect(proxy()).toEqual([20_000, "secret"]);
});
