import { appLogger } from "../../../core/logger/logger.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";
import { type Result, success } from "../../../core/utils/result.ts";
import { reconnectProvider } from "../../connection/notifier/reconnect.ts";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { profilePathResolverProvider } from "../../profile/data/profile_path_resolver.ts";
import { profileRepositoryProvider } from "../../profile/data/profile_repository.ts";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";
import type { UserOverride } from "../../profile/model/user_override.ts";
import { readProfileProxies } from "../data/profile_proxy_list.ts";
import { runningProxiesProvider } from "../notifier/running_proxies.ts";
import { countryTally } from "./countries.ts";
import { KeepTopProfile } from "./keep_top_profile.ts";

const logger = appLogger("KeepTopNotifier");

/**
 * The one who changes which proxies of a profile stay awake. Every change starts from the choices of the profile as it
 * is given, and a running tunnel takes it over before the promise resolves. The state is whether one is under way.
 */
export class KeepTopNotifier extends Notifier<boolean> {
  #underWay = 0;

  build(): boolean {
    return false;
  }

  /** Keeps so many of the fastest, all (-1) or all that work (-2) instead of those that were picked by hand. */
  set(
    profile: ProfileEntity,
    keepTop: number,
    choices: Pick<UserOverride, "keepTopCountries" | "keepTopFirstFound" | "keepTopQuick"> = {},
  ): Promise<void> {
    return this.#save(profile, { keepTop, keepTags: undefined, ...choices });
  }

  /** Runs only these. */
  setTags(profile: ProfileEntity, keepTags: readonly string[]): Promise<void> {
    return this.#save(profile, { keepTags });
  }

  setKinds(profile: ProfileEntity, protocols: readonly string[], transports: readonly string[]): Promise<void> {
    return this.#save(profile, { keepTopProtocols: protocols, keepTopTransports: transports });
  }

  /** A pinned proxy stays awake whatever its delay. */
  async setPinned(profile: ProfileEntity, tag: string, isPinned: boolean): Promise<void> {
    const pinned = KeepTopProfile.keepTopPinned(profile);
    if (pinned.includes(tag) === isPinned) return;
    const keepTopPinned = isPinned ? [...pinned, tag] : pinned.filter((other) => other !== tag);
    await this.#save(profile, { keepTopPinned });
  }

  /** Has the running tunnel load every proxy. Not stored: the user's choice must outlive an app that is killed now. */
  wakeAll(profile: ProfileEntity): Promise<void> {
    return this.#apply({ ...profile, userOverride: { ...profile.userOverride, ...everyProxy } });
  }

  /** Has the running tunnel go back to the user's choice. */
  restore(profile: ProfileEntity): Promise<void> {
    return this.#apply(profile);
  }

  /** Asks the user how many to keep; `total` is how many proxies the caller shows. */
  async choose(profile: ProfileEntity, total: number): Promise<void> {
    const proxies = await this.#readProxies(profile);
    const keep = KeepTopProfile.keepTop(profile);
    const choice = await this.ref.read(dialogNotifierProvider).showKeepTop({
      countryCounts: countryTally(proxies, this.ref.read(runningProxiesProvider)),
      total,
      keep: keep === -2 || (keep >= 1 && keep < total) ? keep : 5,
      quick: profile.userOverride?.keepTopQuick ?? true,
      firstFound: profile.userOverride?.keepTopFirstFound ?? false,
      countries: KeepTopProfile.keepTopCountries(profile),
    });
    if (!choice) return;
    if (choice.keep === 0) return this.pick(profile);
    await this.set(profile, choice.keep, {
      keepTopCountries: choice.countries,
      keepTopFirstFound: choice.firstFound,
      keepTopQuick: choice.quick,
    });
  }

  /** Lets the user pick the proxies by hand. */
  async pick(profile: ProfileEntity): Promise<void> {
    const proxies = await this.#readProxies(profile);
    if (proxies.length === 0) return;
    const tags = await this.ref.read(dialogNotifierProvider).showKeepTags(profile, proxies);
    if (tags?.length) await this.setTags(profile, tags);
  }

  #readProxies({ id }: ProfileEntity) {
    const path = this.ref.read(profilePathResolverProvider).file(id);
    return readProfileProxies(this.ref.read(platformProvider).files, path);
  }

  #save(profile: ProfileEntity, changes: UserOverride): Promise<void> {
    const userOverride = { ...profile.userOverride, ...changes };
    return this.#apply({ ...profile, userOverride }, async () => {
      const repository = await this.ref.read(profileRepositoryProvider.future);
      return repository.setUserOverride(profile.id, userOverride);
    });
  }

  async #apply(profile: ProfileEntity, store: () => Promise<Result<void, unknown>> = async () => success()) {
    this.#underWay++;
    this.state = true;
    try {
      const stored = await store();
      if (!stored.ok) return logger.warning("could not save keep top for the profile", stored.failure);
      const active = await this.ref.read(activeProfileProvider.future);
      if (active?.id === profile.id) await this.ref.read(reconnectProvider)(profile);
    } finally {
      this.#underWay--;
      this.state = this.#underWay > 0;
    }
  }
}

const everyProxy: UserOverride = {
  keepTop: -1,
  keepTags: undefined,
  keepTopCountries: undefined,
  keepTopProtocols: undefined,
  keepTopTransports: undefined,
};

export const keepTopNotifierProvider = notifierProvider(() => new KeepTopNotifier());
