import { firstValueFrom } from "rxjs";
import { afterAll, expect, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { valueOrThrow } from "../../../core/utils/result.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { profileRepositoryProvider } from "../../profile/data/profile_repository.ts";
import { larkfellApiProvider } from "../data/larkfell_api.ts";
import { logOut, subscriptionsProvider } from "./account.ts";

const device = createDevice();
const app = await startForTest(device.connect());
await app.read(korvaneCoreServiceProvider).setup();
afterAll(async () => {
  app.dispose();
  await device.close();
});

test("a look at the account brings its plans' profiles along, until the user has logged out", async () => {
  const { token } = await app.read(larkfellApiProvider).login("mina@larkfell.example", "larkfell");
  await app.read(Preferences.portalToken.notifier).update(token);
  await app.read(Preferences.loggedIn.notifier).update(true);
  const subscriptions = await app.read(subscriptionsProvider.future);
  expect(subscriptions.map(({ planName }) => planName)).toEqual(["Aurora Plus", "Aurora Mini", "Aurora Trial"]);
  const repository = await app.read(profileRepositoryProvider.future);
  const profiles = valueOrThrow(await firstValueFrom(repository.watchAll({ sort: "name" })));
  expect(profiles.map(({ name }) => name).sort()).toEqual(["Aurora Mini", "Aurora Plus"]);

  await logOut(app);
  expect(app.read(Preferences.loggedIn)).toBe(false);
  await expect(app.read(subscriptionsProvider.future)).rejects.toThrow("未登录");
});
