import { firstValueFrom } from "rxjs";
import { afterAll, afterEach, beforeAll, expect, test, vi } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { ConnectionForTest } from "../../../../testing/connection_for_test.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import type { Preference } from "../../../core/preferences/preferences_notifier.ts";
import { valueOrThrow } from "../../../core/utils/result.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { activeProfileProvider, readActiveProfile } from "../../profile/data/active_profile.ts";
import { profileOverride } from "../../profile/data/profile_override.ts";
import { profileRepositoryProvider } from "../../profile/data/profile_repository.ts";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";
import { keepTopNotifierProvider } from "../../proxy/keep_top/keep_top_notifier.ts";
import { configOptionRepositoryProvider } from "../../settings/data/config_option_repository.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { configOptionNotifierProvider } from "../../settings/notifier/config_option_notifier.ts";

const device = createDevice();
device.scenarios.speed = 100;
const its = new ConnectionForTest(device.connect());
const profiles = () => its.app.read(profileRepositoryProvider.future);
let versions = 0;

const contentOf = (name: string) =>
  ["a", "b"].map((tag) => `trojan://s@${tag}.example:443#${name} ${tag}${versions}`).join("\n");

beforeAll(async () => {
  await its.load();
  its.app.listen(configOptionNotifierProvider, () => {});
  await its.app.read(Preferences.psiphonConsentGiven.notifier).update(true);
  for (const name of ["Home", "Work"]) valueOrThrow(await (await profiles()).addLocal(contentOf(name), { name }));
  await vi.waitFor(() => expect(its.app.read(activeProfileProvider).value).toBeTruthy());
  await its.tap();
});
afterEach(() => its.hold(""));
afterAll(async () => {
  its.app.dispose();
  await device.close();
});

async function active(): Promise<ProfileEntity> {
  const profile = await readActiveProfile(its.app);
  if (!profile) throw new Error("no profile is active");
  return profile;
}

async function tagsOf({ id }: ProfileEntity): Promise<string[]> {
  const config = JSON.parse(valueOrThrow(await (await profiles()).getRawConfig(id)));
  return config.outbounds.map(({ tag }: { tag: string }) => tag);
}

/** By the core's own words. */
async function running() {
  const core = its.app.read(korvaneCoreServiceProvider).coreInterface.bgClient;
  const end = new AbortController();
  try {
    const { currentProfile } = await core.getSystemInfo({});
    for await (const { items } of core.outboundsInfo({}, { signal: end.signal })) {
      const proxies = items.find(({ tag }) => tag === "select")?.items.filter(({ isGroup }) => !isGroup) ?? [];
      const options = (await device.vpnService()).settingsOf("background");
      return { name: currentProfile, tags: proxies.map(({ tag }) => tag), options };
    }
  } catch {
    // It is between two runs.
  } finally {
    end.abort();
  }
  return "nothing";
}

/** What is stored by now. */
async function wanted() {
  const profile = await active();
  const picked = profile.userOverride?.keepTags ?? [];
  const options = await its.app.read(configOptionRepositoryProvider).fullOptionsOverrided(profileOverride(profile));
  return {
    name: profile.name,
    tags: picked.length > 0 ? picked : await tagsOf(profile),
    options: valueOrThrow(options).toJson(),
  };
}

const flip = (option: Preference<boolean>) => its.app.read(option.notifier).update(!its.app.read(option));

const changes: Readonly<Record<string, () => Promise<unknown>>> = {
  async "another profile"() {
    const all = valueOrThrow(await firstValueFrom((await profiles()).watchAll()));
    return (await profiles()).setAsActive(all.find((profile) => !profile.active)?.id ?? "");
  },
  async "other proxies"() {
    versions++;
    const profile = await active();
    return (await profiles()).offlineUpdate(profile, contentOf(profile.name));
  },
  async "a pick"() {
    const profile = await active();
    const [first = "", second = ""] = await tagsOf(profile);
    const picked = profile.userOverride?.keepTags?.[0];
    return its.app.read(keepTopNotifierProvider.notifier).setTags(profile, [picked === first ? second : first]);
  },
  async "a hop"() {
    const { id, userOverride } = await active();
    const extraSecurity = userOverride?.extraSecurity ? undefined : "psiphon";
    return (await profiles()).setUserOverride(id, { ...userOverride, extraSecurity });
  },
  "an option": () => flip(ConfigOptions.blockQuic),
  "the kill switch": () => flip(ConfigOptions.killSwitch),
  async "the mode"() {
    const { serviceMode } = ConfigOptions;
    return its.app.read(serviceMode.notifier).update(its.app.read(serviceMode) === "tun" ? "proxy" : "tun");
  },
};

const pairs = Object.keys(changes).flatMap((first) => Object.keys(changes).map((second) => [first, second] as const));

test.each(pairs)("%s, and then %s", async (first, second) => {
  const isApplied = async () => expect(await running()).toEqual(await wanted());
  await vi.waitFor(isApplied, 20_000);
  // At once, during the reload or restart that the first one causes, and after it.
  await Promise.all([changes[first]?.(), changes[second]?.()]);
  await vi.waitFor(isApplied, 20_000);
  for (const phase of ["HotReload", "stop"]) {
    its.calls = [];
    its.hold(phase);
    const changing = [changes[first]?.()]; // some wait for what is held
    await vi.waitFor(() => expect(its.calls).toContain(phase), 300).catch(() => {});
    changing.push(changes[second]?.());
    await new Promise((resolve) => setTimeout(resolve, 30));
    its.hold("");
    await Promise.all(changing);
    await vi.waitFor(isApplied, 20_000);
  }
  expect(its.dialogs).toEqual([]);
});
