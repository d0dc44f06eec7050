/*
 * Runs the keep-top notifier against a test device with a real profile repository, while the
 * reconnect is a mock that succeeds unless a test says otherwise. The tests check what is stored
 * after a change, which momentary choice is set, and how often the tunnel is asked to reconnect.
 * The app, the device and the profiles are shared by all tests, so each test adds a profile of its
 * own and works by its id.
 */
import { afterAll, beforeEach, expect, test, vi } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { answerForTest } from "../../../../testing/answer_for_test.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { stub } from "../../../../testing/stub.ts";
import { failure, success, valueOrThrow } from "../../../core/utils/result.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { MissingPrivilege } from "../../../singbox/model/connection_failure.ts";
import type { ConnectionResult } from "../../connection/data/connection_repository.ts";
import { momentaryChoicesProvider } from "../../connection/data/momentary_choices.ts";
import { reconnectProvider } from "../../connection/notifier/reconnect.ts";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { profileRepositoryProvider } from "../../profile/data/profile_repository.ts";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";
import { ProfileUnexpectedFailure } from "../../profile/model/profile_failure.ts";
import { keepTopNotifierProvider } from "./keep_top_notifier.ts";

const device = createDevice();
/**
 * Stands in for the tunnel's reload: calls can be counted, and a single one can be made to fail.
 */
const reconnect = vi.fn(async (): ConnectionResult => success());
const app = await startForTest(device.connect(), [stub(reconnectProvider, () => reconnect)]);
const keepTop = app.read(keepTopNotifierProvider.notifier);
await app.read(korvaneCoreServiceProvider).setup();
const profiles = await app.read(profileRepositoryProvider.future);
// The app goes first, as it still uses the connection to the device.
afterAll(async () => {
  app.dispose();
  await device.close();
});
// `mockClear` returns the mock, and Vitest would call a function returned from `beforeEach` as a
// cleanup after the test. `void` discards it.
beforeEach(() => void reconnect.mockClear());

const addProfile = async () => valueOrThrow(await profiles.addLocal("trojan://s@vpn.example:443#A"));
const read = async (id: string) => valueOrThrow(await profiles.getById(id)) as ProfileEntity;

test("a choice is stored beside the others, and the tunnel looks at it once", async () => {
  const id = await addProfile();
  const stored = async () => (await read(id)).userOverride;

  // The five changes below get the same outdated profile. None is lost, because the notifier uses
  // only its id and builds on what is stored when the change's turn comes.
  const shown = await read(id); // quick changes all start from what the screen shows
  // `setTags` has to be last: changes of count, kinds or countries drop picks by hand.
  // `setCountries` writes the count in force as well, which is 3 by then.
  await Promise.all([
    keepTop.setPinned(shown, "A", true),
    keepTop.setKinds(shown, ["vless"], []),
    keepTop.setCount(shown, 3),
    keepTop.setCountries(shown, ["SE"]),
    keepTop.setTags(shown, ["A", "B"]),
  ]);
  expect(await stored()).toMatchObject({
    keepTopPinned: ["A"],
    keepTopProtocols: ["vless"],
    keepTop: 3,
    keepTopCountries: ["SE"],
    keepTags: ["A", "B"],
  });
  const picked = await read(id);
  // `set` replaces the count and the countries and drops the picks by hand, but pinned proxies
  // stay.
  await keepTop.set(picked, 10, { keepTopCountries: ["DE"] });
  expect(await stored()).toMatchObject({ keepTop: 10, keepTopPinned: ["A"], keepTopCountries: ["DE"] });
  expect(await stored()).not.toHaveProperty("keepTags");
  // Five changes at once and one more make six reconnects; queued changes are not merged.
  expect(reconnect).toHaveBeenCalledTimes(6);
});

test("picks that the profile has lost overrule nothing, and go with the next choice", async () => {
  const id = await addProfile();
  await keepTop.set(await read(id), 5, { keepTopCountries: ["DE"] });
  // The profile's only proxy is "A", so this pick matches nothing.
  await keepTop.setTags(await read(id), ["gone"]);
  // `setCount` asks the active profile whether the picks are lost, and that provider follows the
  // repository with a delay. Without the wait it could still show another profile, and the
  // countries would be cleared as overruled.
  await expect.poll(() => app.read(activeProfileProvider).value).toMatchObject({ id, userOverride: { keepTop: 5 } });
  await keepTop.setCount(await read(id), 3);
  const { userOverride } = await read(id);
  expect(userOverride).toMatchObject({ keepTop: 3, keepTopCountries: ["DE"] });
  expect(userOverride).not.toHaveProperty("keepTags");
});

test("all proxies are awake until there is an answer, or none, and nothing of that is stored", async () => {
  const profile = await read(await addProfile());
  // Undefined means that no momentary choice is set and the stored one counts.
  const woken = () => app.read(momentaryChoicesProvider)?.profileId;
  await keepTop.wakeAll(profile);
  expect(woken()).toBe(profile.id);
  await keepTop.setTags(profile, ["A"]);
  expect(woken()).toBeUndefined();

  await keepTop.wakeAll(profile);
  // Only the next save fails. It throws before the momentary choice is cleared, so it is
  // `restore`, next in the queue, that clears it. This also shows that a failed change does not
  // block those behind it.
  vi.spyOn(profiles, "setUserOverride").mockResolvedValueOnce(failure(new ProfileUnexpectedFailure("disk full")));
  await Promise.all([keepTop.setTags(profile, ["B"]), keepTop.restore()]);
  expect(woken()).toBeUndefined();
  expect((await read(profile.id)).userOverride).toMatchObject({ keepTags: ["A"] });

  // When the reconnect fails, `wakeAll` takes its own momentary choice back.
  reconnect.mockResolvedValueOnce(failure(new MissingPrivilege()));
  await keepTop.wakeAll(profile);
  expect(woken()).toBeUndefined();
});

test("the dialog begins with the choice in force, and its answer is stored", async () => {
  const content = ["🇩🇪 1", "🇩🇪 2", "🇫🇷 1", "4", "5", "6", "7"].map((name, i) => `trojan://s@v${i}.example:443#${name}`);
  const id = valueOrThrow(await profiles.addLocal(content.join("\n")));
  // One answer for each dialog, in order: dismissed, a count of 3, a count of 0, which leads on to
  // picking by hand, and the tags picked there.
  const answers: unknown[] = [
    undefined,
    { keep: 3, quick: false, firstFound: true, countries: ["DE"] },
    { keep: 0, quick: true, firstFound: false, countries: [] },
    ["picked"],
  ];
  const questions: object[] = [];
  answerForTest(app, (question) => {
    questions.push(question);
    return answers.shift();
  });

  // 100 is not below the total of 7, so the dialog suggests 5 instead. Dismissing it leaves the
  // stored 100 alone.
  await keepTop.set(await read(id), 100);
  await keepTop.choose(await read(id), 7);
  expect(questions).toMatchObject([{ keep: 5, quick: true, firstFound: false, total: 7, countries: [] }]);
  // The four names without a flag are not in the tally.
  expect(questions[0]).toHaveProperty("countryCounts", [
    ["DE", 2],
    ["FR", 1],
  ]);
  expect((await read(id)).userOverride).toMatchObject({ keepTop: 100 });

  await keepTop.choose(await read(id), 7);
  const chosen = { keepTop: 3, keepTopQuick: false, keepTopFirstFound: true, keepTopCountries: ["DE"] };
  expect((await read(id)).userOverride).toMatchObject(chosen);

  // This one call opens two dialogs, so `questions[2]` is the count dialog and the picking comes
  // after it. The earlier choice stays stored beside the tags.
  await keepTop.choose(await read(id), 7);
  expect(questions[2]).toMatchObject({ keep: 3, quick: false, firstFound: true, countries: ["DE"] });
  expect((await read(id)).userOverride).toMatchObject({ ...chosen, keepTags: ["picked"] });
});
