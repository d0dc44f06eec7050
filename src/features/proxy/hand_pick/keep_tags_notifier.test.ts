/*
 * Checks how picking proxies wakes, tests and reloads the tunnel. Each test begins connected, on a
 * device of its own, with a profile of four proxies that keeps one. It opens the notifier as the
 * dialog would and then looks at which proxies run, which calls were recorded and which dialogs
 * came up. The tunnel follows with a delay, so most effects are polled for.
 */
import { afterEach, beforeEach, expect, test } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { ConnectionForTest } from "../../../../testing/connection_for_test.ts";
import { valueOrThrow } from "../../../core/utils/result.ts";
import { momentaryChoicesProvider } from "../../connection/data/momentary_choices.ts";
import { reconnectProvider } from "../../connection/notifier/reconnect.ts";
import { readActiveProfile } from "../../profile/data/active_profile.ts";
import { profileRepositoryProvider } from "../../profile/data/profile_repository.ts";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { keepTopNotifierProvider } from "../keep_top/keep_top_notifier.ts";
import { runningProxiesProvider } from "../notifier/running_proxies.ts";
import { keepTagsNotifierProvider } from "./keep_tags_notifier.ts";
import { tagTestsNotifierProvider } from "./tag_tests_notifier.ts";

/**
 * A tag joins the name in the link with its place in the list: the second link, named B, becomes B
 * § 2. The setup must add its links in this order for the tags to match.
 */
const proxies = ["A § 1", "B § 2", "C § 3", "D § 4"].map((tag) => ({ tag, type: "trojan", transport: "tcp" }));
const all = proxies.map(({ tag }) => tag);
let device: DevelopmentDevice;
let its: ConnectionForTest;
let profile: ProfileEntity;

beforeEach(async () => {
  device = createDevice();
  device.scenarios.speed = 100;
  its = new ConnectionForTest(device.connect());
  await its.load();
  const profiles = await its.app.read(profileRepositoryProvider.future);
  const links = ["A", "B", "C", "D"].map((name) => `trojan://s@${name}.example:443#${name}`);
  valueOrThrow(await profiles.addLocal(links.join("\n"), { keepTags: ["B § 2"] }));
  profile = (await readActiveProfile(its.app)) as ProfileEntity;
  its.app.listen(runningProxiesProvider, () => {});
  await its.tap();
  await expect.poll(loaded).toEqual(["B § 2"]);
});
afterEach(async () => {
  its.app.dispose();
  await device.close();
});

const loaded = () => [...its.app.read(runningProxiesProvider).keys()];
const store = (tags: readonly string[]) => its.app.read(keepTopNotifierProvider.notifier).setTags(profile, tags);

function open() {
  const provider = keepTagsNotifierProvider(profile, proxies);
  // The provider has no dispose delay, so this listener stands in for the mounted dialog and holds
  // the notifier.
  const end = its.app.listen(provider, () => {});
  const picker = its.app.read(provider.notifier);
  const close = () => {
    // Comes before the listener ends, since leaving still reads other providers through the
    // notifier.
    picker.leave();
    end();
  };
  return { picker, close };
}

/** How often the tunnel has been reloaded since the last question, once that is over. */
async function reloads() {
  await its.app.read(reconnectProvider)();
  // Emptying the record makes the next question count from here; calls of other kinds are dropped
  // along with the reloads.
  return its.calls.splice(0).filter((call) => call === "HotReload").length;
}

test("sleeping proxies are loaded to be tested, and sleep again unless others were chosen", async () => {
  const { app } = its;
  const left = open();
  await expect.poll(loaded).toEqual(all);
  // Waking is for the moment: the stored profile still keeps the one proxy.
  expect(await readActiveProfile(app)).toEqual(profile);
  left.close();
  await expect.poll(loaded).toEqual(["B § 2"]);

  const { picker, close } = open();
  await expect.poll(() => picker.state.shown.length).toBe(4);
  picker.selectFastest(2);
  // If B is among the fastest two, one other remains, and if not, three are chosen. Either way the
  // choice differs from the one proxy that was kept, so storing it has to change what runs.
  picker.toggle("B § 2");
  its.answer = () => "chosen";
  for (const direction of ["upload", "download"] as const) {
    await app.read(ConfigOptions.speedTestDirection.notifier).update(direction);
    // Not awaited, as the poll below waits for the speeds to arrive at exactly the chosen proxies.
    void picker.speedTest();
    const tested = () => [...app.read(runningProxiesProvider).values()].filter((one) => one[`${direction}Speed`] > 0n);
    await expect.poll(() => new Set(tested().map(({ tag }) => tag))).toEqual(picker.state.chosen);
  }
  // Clears the count of what waking has cost, so that the last line sees just the reload for the
  // stored answer.
  await reloads();
  const chosen = picker.confirm();
  await store(chosen);
  await expect.poll(loaded).toEqual(chosen);
  close();
  // One reload in all: leaving after an answer was stored must not cause a second one.
  expect([await reloads(), loaded()]).toEqual([1, chosen]);
});

test("nothing is reloaded when all are awake, and a tunnel that refuses to wake them is asked once", async () => {
  await store(all);
  await expect.poll(loaded).toEqual(all);
  await reloads();
  const { close } = open();
  // With all four kept none is paused, so opening asks for nothing.
  expect(await reloads()).toBe(0);
  close();

  await store(["B § 2"]);
  await expect.poll(loaded).toEqual(["B § 2"]);
  device.scenarios.turn("settings-refused");
  open();
  await expect.poll(() => its.dialogs).toHaveLength(1);
  // Once refused, the momentary choice is gone and the notifier builds again with proxies still
  // asleep. It must not wake them anew, which it avoids by remembering that the core was already
  // live.
  await expect.poll(() => its.app.read(momentaryChoicesProvider)).toBeNull();
  expect(its.dialogs).toHaveLength(1);
});

test.each(["confirm", "leave"] as const)("the speed tests that wait end with the dialog: %s", async (end) => {
  its.app.listen(tagTestsNotifierProvider, () => {}); // as the page below the dialog does
  await store(all);
  const { picker } = open();
  await expect.poll(() => picker.state.shown).toHaveLength(4);
  its.answer = () => "shown";
  its.hold("UploadTest");
  const testing = picker.speedTest();
  const begun = () => its.calls.filter((call) => call === "UploadTest").length;
  // With the calls held back, three of the four tests have begun and the fourth waits for its
  // turn.
  await expect.poll(begun).toBe(3);
  picker[end]();
  its.hold("");
  await testing;
  // After the release the three may finish, but the waiting one must not start.
  expect(begun()).toBe(3);
});
