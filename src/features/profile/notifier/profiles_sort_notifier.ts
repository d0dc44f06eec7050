/*
 * Gives the stored sort choice of the profiles list and changes it by writing the preference.
 * Since build watches that preference, a new choice comes back as state and isn't set here.
 */
import type { ProfilesSort, ProfilesSortChoice } from "../../../core/model/profiles_sort.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";

/** The order of the profiles list. */
export class ProfilesSortNotifier extends Notifier<ProfilesSortChoice> {
  build(): ProfilesSortChoice {
    return this.ref.watch(Preferences.profilesSort);
  }

  changeSort(by: ProfilesSort): Promise<boolean> {
    // Each criterion starts in its own direction, whatever the former one was: the latest update
    // first, the others ascending.
    return this.#store({ by, mode: by === "lastUpdate" ? "descending" : "ascending" });
  }

  /** The user's own order has no other direction. */
  async toggleMode(): Promise<void> {
    const { by, mode } = this.state;
    if (by !== "manual") await this.#store({ by, mode: mode === "ascending" ? "descending" : "ascending" });
  }

  #store(choice: ProfilesSortChoice) {
    return this.ref.read(Preferences.profilesSort.notifier).update(choice);
  }
}

export const profilesSortNotifierProvider = notifierProvider(() => new ProfilesSortNotifier(), { disposeDelay: 0 });
