import { AsyncNotifier } from "../../../core/state/notifier.ts";
import { asyncNotifierProvider, family } from "../../../core/state/provider.ts";
import { valueOrThrow } from "../../../core/utils/result.ts";
import type { ChainType } from "../../../singbox/model/chain_type.ts";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { profileRepositoryProvider } from "../../profile/data/profile_repository.ts";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";

/** Which option has the id of a hop's profile. */
export const chainProfileOptions = {
  extraSecurity: ConfigOptions.extraSecurityProfileId,
  unblocker: ConfigOptions.unblockerProfileId,
};

/** The profile that is kept for a hop: the active one until there is another choice, and when the chosen one is gone. */
export class ChainProfileNotifier extends AsyncNotifier<ProfileEntity | null> {
  readonly #type: ChainType;

  constructor(type: ChainType) {
    super();
    this.#type = type;
  }

  async build(): Promise<ProfileEntity | null> {
    const { ref } = this; // the next build has another one
    const option = chainProfileOptions[this.#type];
    const active = await ref.watch(activeProfileProvider.future);
    const id = ref.watch(option);
    const profiles = await ref.read(profileRepositoryProvider.future);
    const chosen = id && valueOrThrow(await profiles.getById(id));
    if (chosen) return chosen;
    const next = active?.id ?? null;
    if (next !== id && ref.isCurrent) await ref.read(option.notifier).update(next, { isQuiet: true });
    return active;
  }
}

export const chainProfileNotifierProvider = family((type: ChainType) =>
  asyncNotifierProvider(() => new ChainProfileNotifier(type)),
);
