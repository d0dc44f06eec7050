import { expect, it } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { startForTest } from "../../../core/start_up/start_for_test.ts";
import { profilePathResolverProvider } from "../../profile/data/profile_path_resolver.ts";
import { profileProxyCountProvider } from "./profile_proxy_list.ts";

it("counts a profile's proxies without a core, anew for each who comes to see", async () => {
  const device = createDevice();
  const app = await startForTest(device.connect());
  const count = () => app.read(profileProxyCountProvider("id").future);
  expect(await count()).toBe(0);
  const paths = app.read(profilePathResolverProvider);
  const { files } = app.read(platformProvider);
  await files.makeDirectory(paths.directory);
  const config = JSON.stringify({ outbounds: [{ type: "ssh", tag: "Berlin" }] });
  await files.write(paths.file("id"), new TextEncoder().encode(config));
  expect(await count()).toBe(1);
  await device.close();
});
