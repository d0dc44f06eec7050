/*
 * Runs the removal of inactive subscriptions in an app started for the test, with an answer given
 * in place of the user. One subscription recovers while the question is open, and the test checks
 * that it is kept and which toast appears.
 */
import { afterAll, expect, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { answerForTest } from "../../../../testing/answer_for_test.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { profileDataSourceProvider } from "../data/profile_dao.ts";
import { profileRepositoryProvider } from "../data/profile_repository.ts";
import type { InactiveProfile } from "../model/inactive_profile.ts";
import { profilesNotifierProvider } from "./profiles_notifier.ts";
import { removeInactiveProfiles } from "./remove_inactive_profiles.ts";

const device = createDevice();
const app = await startForTest(device.connect());
await app.read(profileRepositoryProvider.future);
afterAll(async () => {
  app.dispose();
  await device.close();
});

test.each([
  { ids: ["gone", "renewed"], told: "1 profile deleted" },
  { ids: ["renewed"], told: "No inactive subscriptions" },
])("of $ids the one that recovers while the user is asked stays", async ({ ids, told }) => {
  const profiles = app.read(profileDataSourceProvider);
  // The traffic is used up, 1 of 1, while the expiry is far off, so raising the total to 2 is
  // enough to recover.
  const plan = { upload: 0, download: 1, total: 1, expire: new Date(2099, 0) };
  for (const id of ids) {
    await profiles.insert({ id, name: id, type: "remote", url: id, active: false, lastUpdate: new Date(), ...plan });
  }
  const said: string[] = [];
  const toasts = app.read(inAppNotificationControllerProvider).toasts.subscribe(({ message }) => said.push(message));
  answerForTest(app, async ({ inactive }) => {
    // Happens between the two searches. The answer still names every profile that was offered,
    // including the recovered one.
    await profiles.edit("renewed", { total: 2 });
    return (inactive as readonly InactiveProfile[]).map(({ profile }) => profile);
  });
  // Keeps the profiles notifier in use during the run, as its provider has no dispose delay.
  const close = app.listen(profilesNotifierProvider, () => {});
  await removeInactiveProfiles(app);
  close();
  toasts.unsubscribe();
  expect([await profiles.getIds(), said]).toEqual([["renewed"], [told]]);
  // Both rows share one device and use this id, so it has to be gone before the next insert.
  await profiles.deleteById("renewed");
});
