import { afterAll, expect, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { ConnectionForTest } from "../../../../testing/connection_for_test.ts";
import { valueOrThrow } from "../../../core/utils/result.ts";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { profileRepositoryProvider } from "../../profile/data/profile_repository.ts";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { keepTopNotifierProvider } from "../keep_top/keep_top_notifier.ts";
import { runningProxiesProvider } from "../notifier/running_proxies.ts";
import { keepTagsNotifierProvider } from "./keep_tags_notifier.ts";

const device = createDevice();
device.scenarios.speed = 100;
const its = new ConnectionForTest(device.connect());
afterAll(async () => {
  its.app.dispose();
  await device.close();
});

test("sleeping proxies are loaded to be tested, and sleep again unless others were chosen", async () => {
  await its.load();
  const { app } = its;
  const profiles = await app.read(profileRepositoryProvider.future);
  const links = ["A", "B", "C"].map((name) => `trojan://s@${name}.example:443#${name}`);
  const id = valueOrThrow(await profiles.addLocal(links.join("\n"), { keepTags: ["B § 2"] }));
  await expect.poll(() => app.read(activeProfileProvider).value?.id).toBe(id);
  const profile = app.read(activeProfileProvider).value as ProfileEntity;
  const loaded = () => [...app.read(runningProxiesProvider).keys()].join();
  app.listen(runningProxiesProvider, () => {});
  await its.tap();
  await expect.poll(loaded).toBe("B § 2");

  const proxies = ["A § 1", "B § 2", "C § 3"].map((tag) => ({ tag, type: "trojan", transport: "tcp" }));
  async function open() {
    const provider = keepTagsNotifierProvider(profile, proxies);
    const end = app.listen(provider, () => {});
    const picker = app.read(provider.notifier);
    await expect.poll(() => picker.state.shown.length).toBe(3);
    const close = () => {
      picker.leave();
      end();
    };
    return { picker, close };
  }
  const left = await open();
  expect(app.read(activeProfileProvider).value).toEqual(profile);
  left.close();
  await expect.poll(loaded).toBe("B § 2");

  const { picker, close } = await open();
  picker.selectFastest(2);
  picker.toggle("B § 2");
  its.answer = () => "chosen";
  for (const direction of ["upload", "download"] as const) {
    await app.read(ConfigOptions.speedTestDirection.notifier).update(direction);
    void picker.speedTest();
    const tested = () => [...app.read(runningProxiesProvider).values()].filter((one) => one[`${direction}Speed`] > 0n);
    await expect.poll(() => new Set(tested().map(({ tag }) => tag))).toEqual(picker.state.chosen);
  }
  const chosen = picker.confirm();
  await app.read(keepTopNotifierProvider.notifier).setTags(profile, chosen);
  await expect.poll(loaded).toBe(chosen.join());
  close();
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(loaded()).toBe(chosen.join());
});
