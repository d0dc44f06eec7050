/*
 * Adds a profile to an app on a device of its own and checks its number of proxies, first from the
 * stored file alone and then after an update.
 */
import { expect, it } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { valueOrThrow } from "../../../core/utils/result.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import type { ProfileEntity } from "../model/profile_entity.ts";
import { profileProxyCountProvider } from "./profile_proxy_list.ts";
import { profileRepositoryProvider } from "./profile_repository.ts";

it("counts a profile's proxies without a tunnel, and again after an update", async () => {
  const device = createDevice();
  const app = await startForTest(device.connect());
  await app.read(korvaneCoreServiceProvider).setup();
  const profiles = await app.read(profileRepositoryProvider.future);
  const id = valueOrThrow(await profiles.addLocal("trojan://s@a.example:443#A"));
  // With a dispose delay of 0, this listener is what keeps the count, and so its list, in use
  // until the update.
  app.listen(profileProxyCountProvider(id), () => {});
  // No file belongs to "gone", so its list is empty and its count 0.
  const counts = [id, "gone"].map((id) => app.read(profileProxyCountProvider(id).future));
  expect(await Promise.all(counts)).toEqual([1, 0]);

  const profile = valueOrThrow(await profiles.getById(id)) as ProfileEntity;
  valueOrThrow(await profiles.offlineUpdate(profile, "trojan://s@a.example:443#A\ntrojan://s@b.example:443#B"));
  await expect.poll(() => app.read(profileProxyCountProvider(id)).value).toBe(2);
  app.dispose();
  await device.close();
});
