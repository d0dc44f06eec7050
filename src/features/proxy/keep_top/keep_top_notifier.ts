import { appLogger } from "../../../core/logger/logger.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";
import { TaskQueue } from "../../../core/utils/async/task_queue.ts";
import { valueOrThrow } from "../../../core/utils/result.ts";
import { reconnectProvider } from "../../connection/notifier/reconnect.ts";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { profilePathResolverProvider } from "../../profile/data/profile_path_resolver.ts";
import { profileRepositoryProvider } from "../../profile/data/profile_repository.ts";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";
import type { UserOverride } from "../../profile/model/user_override.ts";
import { readProfileProxies } from "../data/profile_proxy_list.ts";
import { pickableProxies } from "../model/profile_proxy.ts";
import { runningProxiesProvider } from "../notifier/running_proxies.ts";
import { countryTally } from "./countries.ts";
import { KeepTopProfile } from "./keep_top_profile.ts";

const logger = appLogger("KeepTopNotifier");

/**
 * The one who changes which proxies of a profile stay awake. Every change starts from the choices that are stored by
 * then, and a running tunnel takes it over before the promise resolves. The state is whether one is under way.
 */
export class KeepTopNotifier extends Notifier<boolean> {
  #underWay = 0;
  readonly #changes = new TaskQueue();
  /** Whether the tunnel was last told to load every proxy instead of the stored choice. */
  #isWoken = false;

  build(): boolean {
    return false;
  }

  /** Keeps so many of the fastest, all (-1) or all that work (-2) instead of those that were picked by hand. */
  set(
    profile: ProfileEntity,
    keepTop: number,
    choices: Pick<UserOverride, "keepTopCountries" | "keepTopFirstFound" | "keepTopQuick"> = {},
  ): Promise<void> {
    return this.#save(profile, ({ userOverride }) => ({ ...userOverride, keepTop, keepTags: undefined, ...choices }));
  }

  /** Runs only these. */
  setTags(profile: ProfileEntity, keepTags: readonly string[]): Promise<void> {
    return this.#save(profile, ({ userOverride }) => ({ ...userOverride, keepTags }));
  }

  setCount(profile: ProfileEntity, keepTop: number): Promise<void> {
    return this.#refine(profile, () => ({ keepTop }));
  }

  setCountries(profile: ProfileEntity, keepTopCountries: readonly string[]): Promise<void> {
    return this.#refine(profile, (inForce) => ({ keepTop: KeepTopProfile.keepTop(inForce), keepTopCountries }));
  }

  setKinds(profile: ProfileEntity, protocols: readonly string[], transports: readonly string[]): Promise<void> {
    return this.#refine(profile, () => ({ keepTopProtocols: protocols, keepTopTransports: transports }));
  }

  /** A pinned proxy stays awake whatever its delay. */
  setPinned(profile: ProfileEntity, tag: string, isPinned: boolean): Promise<void> {
    return this.#save(profile, (stored) => {
      const pinned = KeepTopProfile.keepTopPinned(stored);
      if (pinned.includes(tag) === isPinned) return null;
      const keepTopPinned = isPinned ? [...pinned, tag] : pinned.filter((other) => other !== tag);
      return { ...stored.userOverride, keepTopPinned };
    });
  }

  /**
   * Has the running tunnel load every proxy. This is not stored: if the app is killed now, its next start finds that the
   * tunnel runs with other options than the stored ones, and reloads it.
   */
  wakeAll(profile: ProfileEntity): Promise<void> {
    return this.#apply(profile, async (stored) => {
      this.#isWoken = true;
      return KeepTopProfile.withEveryProxy(stored);
    });
  }

  /** Has a tunnel that still runs every proxy for `wakeAll` go back to the user's choice. */
  restore(profile: ProfileEntity): Promise<void> {
    return this.#apply(profile, async (stored) => {
      if (!this.#isWoken) return null;
      this.#isWoken = false;
      return stored;
    });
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
    const proxies = pickableProxies(await this.#readProxies(profile));
    if (proxies.length === 0) return;
    const tags = await this.ref.read(dialogNotifierProvider).showKeepTags(profile, proxies);
    if (tags?.length) await this.setTags(profile, tags);
  }

  #readProxies({ id }: ProfileEntity) {
    const path = this.ref.read(profilePathResolverProvider).file(id);
    return readProfileProxies(this.ref.read(platformProvider).files, path);
  }

  /** Changes one of the choices in force. Picks by hand would overrule it, so they go. */
  #refine(profile: ProfileEntity, changes: (inForce: ProfileEntity) => UserOverride): Promise<void> {
    return this.#save(profile, (stored) => {
      const inForce = KeepTopProfile.withoutTags(stored);
      return { ...inForce.userOverride, ...changes(inForce) };
    });
  }

  /** `change` gives the new choices, or null when there is nothing to change. */
  #save(profile: ProfileEntity, change: (stored: ProfileEntity) => UserOverride | null): Promise<void> {
    return this.#apply(profile, async (stored) => {
      const userOverride = change(stored);
      if (!userOverride) return null;
      const repository = await this.ref.read(profileRepositoryProvider.future);
      valueOrThrow(await repository.setUserOverride(stored.id, userOverride));
      this.#isWoken = false;
      return { ...stored, userOverride };
    });
  }

  /** `prepare` waits for the changes before it, but not for their reloads; it gives what the tunnel shall run. */
  async #apply({ id }: ProfileEntity, prepare: (stored: ProfileEntity) => Promise<ProfileEntity | null>) {
    this.#underWay++;
    this.state = true;
    try {
      const profile = await this.#changes
        .run(async () => {
          const repository = await this.ref.read(profileRepositoryProvider.future);
          const stored = valueOrThrow(await repository.getById(id));
          return stored && prepare(stored);
        })
        .catch((error) => logger.warning("could not save keep top for the profile", error));
      if (!profile) return;
      const active = await this.ref.read(activeProfileProvider.future);
      if (active?.id === id) await this.ref.read(reconnectProvider)(profile);
    } finally {
      this.#underWay--;
      this.state = this.#underWay > 0;
    }
  }
}

export const keepTopNotifierProvider = notifierProvider(() => new KeepTopNotifier());
