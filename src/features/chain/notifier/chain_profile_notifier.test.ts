import { afterAll, expect, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { profileDataSourceProvider } from "../../profile/data/profile_dao.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { chainProfileNotifierProvider } from "./chain_profile_notifier.ts";

const device = createDevice();
const app = await startForTest(device.connect());
afterAll(async () => {
  app.dispose();
  await device.close();
});

test("a hop keeps its profile until that is deleted, and then goes through the active one", async () => {
  const profiles = app.read(profileDataSourceProvider);
  const add = (id: string, active: boolean) =>
    profiles.insert({ id, name: id, type: "local", active, lastUpdate: new Date() });
  app.listen(chainProfileNotifierProvider("unblocker"), () => {});
  const kept = () => [
    app.read(chainProfileNotifierProvider("unblocker")).value?.id,
    app.read(ConfigOptions.unblockerProfileId),
  ];

  expect(await app.read(chainProfileNotifierProvider("unblocker").future)).toBeNull();
  expect(kept()).toEqual([undefined, null]);
  await add("first", true);
  await expect.poll(kept).toEqual(["first", "first"]);
  await add("second", true);
  await expect.poll(() => app.read(activeProfileProvider).value?.id).toBe("second");
  await app.read(chainProfileNotifierProvider("unblocker").future);
  expect(kept()).toEqual(["first", "first"]);

  await profiles.deleteById("first");
  await add("third", true);
  await expect.poll(kept).toEqual(["third", "third"]);
});
