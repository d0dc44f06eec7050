/*
 * Runs unlockProfile against a real app on a test device, with the user's answers taken from a
 * queue. Both tests share the app, the queue and the record of what was said, so each sets its own
 * passwords and empties the record when it checks it.
 */
import { afterAll, expect, onTestFinished, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { answerForTest } from "../../../../testing/answer_for_test.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { valueOrThrow } from "../../../core/utils/result.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { profileLockProvider } from "../data/profile_lock_provider.ts";
import { profileRepositoryProvider } from "../data/profile_repository.ts";
import type { ProfileEntity } from "../model/profile_entity.ts";
import { unlockProfile } from "./unlock_profile.ts";

const device = createDevice();
/** What the user answers to the questions for a password, and what the app says. */
let passwords: string[];
/**
 * Holds the error of each password question and each toast as a pair, in the order they came, so
 * that one comparison covers the whole conversation. Taking the entries out with splice(0) leaves
 * none for the next test.
 */
const said: unknown[] = [];

const app = await startForTest(device.connect());
await app.read(korvaneCoreServiceProvider).setup();
const profiles = await app.read(profileRepositoryProvider.future);
app.read(inAppNotificationControllerProvider).toasts.subscribe(({ kind, message }) => said.push([kind, message]));
answerForTest(app, ({ error }) => {
  said.push(error);
  return passwords.shift();
});
afterAll(async () => {
  app.dispose();
  await device.close();
});

const plain = JSON.stringify({ outbounds: [{ type: "trojan", tag: "A", server: "a.example", server_port: 443 }] });

/**
 * Encrypts the plain configuration through the core and stores it as a local profile. The cast
 * drops the undefined that a lookup may give, as the id has just been added.
 */
async function addLocked(password: string): Promise<ProfileEntity> {
  const { content } = await app.read(korvaneCoreServiceProvider).configEncrypt(plain, "full", password);
  const id = valueOrThrow(await profiles.addLocal(content));
  return valueOrThrow(await profiles.getById(id)) as ProfileEntity;
}
function protectionOf({ id }: ProfileEntity) {
  // The lock is read asynchronously, so the check polls until the value is there, with a listener
  // that stays until the test ends.
  onTestFinished(app.listen(profileLockProvider(id), () => {}));
  return expect.poll(() => app.read(profileLockProvider(id)).value?.protection);
}

test("a protected profile becomes a normal one with its password, which may have blanks alone", async () => {
  const profile = await addLocked("  ");
  await protectionOf(profile).toBe("full");
  // The first answer is wrong, so a second question comes with an error; the two blanks are then
  // taken as they are, untrimmed.
  passwords = ["no", "  "];
  await unlockProfile(app, profile.id);
  expect(said.splice(0)).toEqual([
    undefined,
    "The password is wrong. Try again.",
    ["success", "The profile is now a normal profile"],
  ]);
  await protectionOf(profile).toBe("none");
  expect(valueOrThrow(await profiles.getRawConfig(profile.id))).toBe(plain);
});

test("one that was locked for good stays as it is, and the user learns why", async () => {
  const profile = await addLocked("");
  // One answer is enough: this failure ends the loop instead of asking again.
  passwords = ["pw"];
  await unlockProfile(app, profile.id);
  expect(said.splice(0)).toEqual([undefined, ["error", "the content was locked without a password"]]);
  await protectionOf(profile).toBe("full");
});
