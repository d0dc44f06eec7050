import { appLogger } from "../../../core/logger/logger.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";
import { TaskQueue } from "../../../core/utils/async/task_queue.ts";
import { valueOrThrow } from "../../../core/utils/result.ts";
import { type MomentaryChoices, momentaryChoicesProvider } from "../../connection/data/momentary_choices.ts";
import { reconnectProvider } from "../../connection/notifier/reconnect.ts";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { profilePathResolverProvider } from "../../profile/data/profile_path_resolver.ts";
import { readProfileProxies } from "../../profile/data/profile_proxy_list.ts";
import { profileRepositoryProvider } from "../../profile/data/profile_repository.ts";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";
import { pickableProxies } from "../../profile/model/profile_proxy.ts";
import type { UserOverride } from "../../profile/model/user_override.ts";
import { runningProxiesProvider } from "../notifier/running_proxies.ts";
import { countryTally } from "./countries.ts";
import { everyProxy, KeepTopProfile } from "./keep_top_profile.ts";

const logger = appLogger("KeepTopNotifier");

/**
 * The one who changes which proxies of a profile stay awake. Every change starts from the choices that are stored by
 * then, and a running tunnel takes it over before the promise resolves. The state is whether one is under way.
 */
export class KeepTopNotifier extends Notifier<boolean> {
  #underWay = 0;
  readonly #changes = new TaskQueue();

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
    return this.#save(profile, ({ userOverride }, tagByNow) => ({ ...userOverride, keepTags: keepTags.map(tagByNow) }));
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
    return this.#save(profile, (stored, tagByNow) => {
      const present = tagByNow(tag);
      const others = KeepTopProfile.keepTopPinned(stored).filter((other) => other !== present);
      const keepTopPinned = isPinned ? [...others, present] : others;
      return { ...stored.userOverride, keepTopPinned };
    });
  }

  /** Has the running tunnel load every proxy until `restore`, whatever is stored. */
  async wakeAll({ id }: ProfileEntity): Promise<void> {
    if (!(await this.#apply(async () => this.#wake({ profileId: id, choices: everyProxy })))) this.#wake(null);
  }

  /** Has the tunnel go back to the user's choice. */
  async restore(): Promise<void> {
    await this.#apply(async () => this.#wake(null));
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

  /** Changes one of the choices in force. Picks by hand would overrule it, so they go, with what they have overruled. */
  #refine(profile: ProfileEntity, changes: (inForce: ProfileEntity) => UserOverride): Promise<void> {
    return this.#save(profile, (stored) => {
      const active = this.ref.read(activeProfileProvider).value;
      const hasLostPicks = active?.id === stored.id && KeepTopProfile.keepTags(active).length === 0;
      const inForce = hasLostPicks ? stored : KeepTopProfile.withoutTags(stored);
      return { ...inForce.userOverride, keepTags: undefined, ...changes(inForce) };
    });
  }

  async #save(
    { id }: ProfileEntity,
    change: (stored: ProfileEntity, tagByNow: (tag: string) => string) => UserOverride,
  ): Promise<void> {
    await this.#apply(async () => {
      const repository = await this.ref.read(profileRepositoryProvider.future);
      valueOrThrow(await repository.setUserOverride(id, change));
      this.#wake(null);
    });
  }

  #wake(choices: MomentaryChoices | null) {
    this.ref.read(momentaryChoicesProvider.notifier).set(choices);
  }

  /** A change waits for those before it, but not for their reloads. It answers whether the tunnel took it over. */
  async #apply(change: () => Promise<void>): Promise<boolean> {
    this.#underWay++;
    this.state = true;
    try {
      await this.#changes.run(change);
      return (await this.ref.read(reconnectProvider)()).ok;
    } catch (error) {
      logger.warning("could not save keep top for the profile", error);
      return false;
    } finally {
      this.#underWay--;
      this.state = this.#underWay > 0;
    }
  }
}

export const keepTopNotifierProvider = notifierProvider(() => new KeepTopNotifier());
