import { expect, it } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { startForTest } from "../../../core/start_up/start_for_test.ts";
import { profilePathResolverProvider } from "../../profile/data/profile_path_resolver.ts";
import { profileProxyCountProvider } from "./profile_proxy_list.ts";

it("counts a profile's proxies without a core", async () => {
  const device = createDevice();
  const app = await startForTest(device.connect());
  const paths = app.read(profilePathResolverProvider);
  const { files } = app.read(platformProvider);
  await files.makeDirectory(paths.directory);
  const config = JSON.stringify({ outbounds: [{ type: "ssh", tag: "Berlin" }] });
  await files.write(paths.file("id"), new TextEncoder().encode(config));
  const counts = ["id", "gone"].map((id) => app.read(profileProxyCountProvider(id).future));
  expect(await Promise.all(counts)).toEqual([1, 0]);
  await device.close();
});
