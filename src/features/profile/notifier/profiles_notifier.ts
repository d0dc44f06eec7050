/*
 * Holds the list of profiles as the repository streams it and carries out what the user does with
 * them. Actions write to the repository and leave it to the stream to bring the new list.
 * Reordering is the exception: it shows the new order at once, and a shared counter keeps older
 * lists out until the last move is stored. Deleting also ends the tunnel of an active profile and
 * mends settings that pointed to the deleted one.
 */
import { filter, map, type Observable } from "rxjs";
import { hapticServiceProvider } from "../../../core/haptic/haptic_service.ts";
import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { ErrorPresenter } from "../../../core/model/error_presenter.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { asyncData, requireValue } from "../../../core/state/async_value.ts";
import { AsyncNotifier } from "../../../core/state/notifier.ts";
import { asyncNotifierProvider } from "../../../core/state/provider.ts";
import { type Result, valueOrThrow } from "../../../core/utils/result.ts";
import { connectionNotifierProvider } from "../../connection/notifier/connection_notifier.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { activeProfileProvider } from "../data/active_profile.ts";
import { profileRepositoryProvider } from "../data/profile_repository.ts";
import { ProfilesUpdatePreferences } from "../data/profiles_update_preferences.ts";
import { findInactiveProfiles, type InactiveProfile } from "../model/inactive_profile.ts";
import type { ProfileEntity } from "../model/profile_entity.ts";
import type { ProfileFailure } from "../model/profile_failure.ts";
import { profilesSortNotifierProvider } from "./profiles_sort_notifier.ts";

const logger = appLogger("ProfilesNotifier");

/** All profiles in the user's order, and what the user does with them. What fails is told to the user. */
export class ProfilesNotifier extends AsyncNotifier<readonly ProfileEntity[]> {
  /** Moves that are being stored. Until then the database still gives the former order. */
  #moves = 0;

  build(): Observable<readonly ProfileEntity[]> {
    // Watched, not read, so another sort choice builds a new stream in that order.
    const { by: sort, mode: sortMode } = this.ref.watch(profilesSortNotifierProvider);
    // The counter is looked at for each list that arrives. Lists that come during a move are
    // dropped, not kept for later, which is why reorder has to invalidate the provider at its end.
    return this.#repository.watchAll({ sort, sortMode }).pipe(
      map(valueOrThrow),
      filter(() => this.#moves === 0),
    );
  }

  async selectActiveProfile(id: string): Promise<void> {
    logger.debug(`changing active profile to: [${id}]`);
    await this.ref.read(hapticServiceProvider).lightImpact();
    const outcome = await this.#repository.setAsActive(id);
    if (!outcome.ok) this.#tell(`failed to set [${id}] as active profile`, outcome.failure);
  }

  async togglePin({ id, pinned }: ProfileEntity): Promise<void> {
    logger.debug(`toggling pin for profile: [${id}] -> ${!pinned}`);
    const outcome = await this.#repository.setPinned(id, !pinned);
    if (!outcome.ok) this.#tell(`failed to toggle pin for [${id}]`, outcome.failure);
  }

  async deleteProfile(profile: ProfileEntity): Promise<void> {
    const outcome = await this.#delete(profile);
    if (outcome.ok) this.#toasts.showSuccessToast(this.#texts.msg.delete.success);
    else this.#tell("failed to delete profile", outcome.failure);
  }

  /** Goes on after one that can't be deleted. */
  async deleteProfiles(profiles: readonly ProfileEntity[]): Promise<void> {
    const active = await this.ref.read(activeProfileProvider.future);
    // As a number it can be subtracted: 1 for the active profile, 0 for the others. The sort is
    // stable, so with A active, A, B, C becomes B, C, A.
    const isActive = ({ id }: ProfileEntity) => Number(id === active?.id);
    let deleted = 0;
    // The active one goes last, so that one that stays takes its place.
    for (const profile of profiles.toSorted((a, b) => isActive(a) - isActive(b))) {
      // One after the other, because each deletion asks anew which profile is active.
      const outcome = await this.#delete(profile);
      if (outcome.ok) deleted++;
      else logger.warning("failed to delete profile", outcome.failure);
    }
    const { bulkSuccess, bulkPartial } = this.#texts.msg.delete;
    const total = profiles.length;
    // One toast sums up the run, such as 2 of 3; the reasons for single failures are in the log.
    if (deleted === total) this.#toasts.showSuccessToast(bulkSuccess({ count: deleted }));
    else this.#toasts.showErrorToast(bulkPartial({ deleted, total }));
  }

  /** Moves a profile to another place in the shown list, which is in the user's own order from then on. */
  async reorder(from: number, to: number): Promise<void> {
    const shown = this.state.value ?? [];
    const moved = withMoved(shown, from, to);
    // withMoved gives back the very same array when nothing moves, so comparing references is
    // enough. Returning here keeps the sort choice as it was.
    if (moved === shown) return;
    logger.debug(`moving profile at [${from}] to [${to}]`);
    // Counted before the first await and before the new order is shown, so no list with the former
    // order can slip in between.
    this.#moves++;
    this.state = asyncData(moved);
    const outcome = await this.#repository.reorder(moved.map(({ id }) => id));
    // The sort choice changes while the move still counts, so lists that arrive meanwhile in the
    // former sorting are held back as well.
    if (outcome.ok) await this.ref.read(Preferences.profilesSort.notifier).update({ by: "manual", mode: "ascending" });
    else this.#tell("failed to save the profile order", outcome.failure);
    // With two moves under way the first one ends at 1 and refreshes nothing; the second reaches 0
    // and has the list read again. After a failure this is also what brings the stored order back.
    if (--this.#moves === 0) this.ref.invalidate(this.element.provider);
  }

  /** None when the profiles can't be read. */
  async findInactive(): Promise<readonly InactiveProfile[] | null> {
    const profiles = await this.#repository.getAll();
    if (profiles.ok) {
      const { failingSince, failingOnNetwork } = ProfilesUpdatePreferences;
      return findInactiveProfiles(profiles.value, this.ref.read(failingSince), this.ref.read(failingOnNetwork));
    }
    this.#tell("failed to look for inactive profiles", profiles.failure);
    return null;
  }

  async #delete({ id }: ProfileEntity): Promise<Result<void, ProfileFailure>> {
    logger.debug(`deleting profile: [${id}]`); // its name may be the secret end of its link
    // Has to be asked before the deletion, since afterwards another profile may be the active one.
    const isActive = (await this.ref.read(activeProfileProvider.future))?.id === id;
    const outcome = await this.#repository.deleteById(id);
    if (!outcome.ok) return outcome;
    // A deletion that failed has returned by now, so its tunnel goes on.
    if (isActive) await this.ref.read(connectionNotifierProvider.notifier).endConnection();
    logger.info(`successfully deleted profile, was active? [${isActive}]`);
    // Comes after the deletion, so that the replacement is picked from the profiles that remain.
    await this.#leaveNoHopWithout(id);
    return outcome;
  }

  /** A hop through a deleted profile goes through the active one instead. */
  async #leaveNoHopWithout(id: string) {
    const hops = [ConfigOptions.extraSecurityProfileId, ConfigOptions.unblockerProfileId];
    // Both settings may name the same profile, and then both are changed.
    for (const hop of hops.filter((hop) => this.ref.read(hop) === id)) {
      // The first profile of the list stands for the active one. If none is left, the setting
      // becomes null.
      const [active] = valueOrThrow(await this.#repository.getAll());
      await this.ref.read(hop.notifier).update(active?.id ?? null);
    }
  }

  #tell(problem: string, failure: ProfileFailure) {
    logger.warning(problem, failure);
    this.#toasts.showErrorToast(ErrorPresenter.presentShortError(readTranslations(this.ref), failure));
  }

  /**
   * Doesn't wait, so the repository has to be loaded before this notifier is used.
   */
  get #repository() {
    return requireValue(this.ref.read(profileRepositoryProvider));
  }

  get #toasts() {
    return this.ref.read(inAppNotificationControllerProvider);
  }

  get #texts() {
    return readTranslations(this.ref).pages.profiles;
  }
}

export const profilesNotifierProvider = asyncNotifierProvider(() => new ProfilesNotifier(), { disposeDelay: 0 });

/** The same list when nothing moves. The active and the pinned profiles keep their places at its head. */
function withMoved(profiles: readonly ProfileEntity[], from: number, to: number): readonly ProfileEntity[] {
  // Counts the fixed profiles and relies on them being at the head of the list. With A active and
  // B pinned in ABCDE that is 2, so a move to 0 ends at 2 and one to 9 ends at 4.
  const fixed = profiles.filter(({ active, pinned }) => active || pinned).length;
  const target = Math.min(Math.max(to, fixed), profiles.length - 1);
  const profile = profiles[from];
  // No move: an index outside the list, a fixed profile, or a place that comes out the same, as
  // when the profile at 2 is pulled to 0 behind two fixed ones.
  if (!profile || from < fixed || from === target) return profiles;
  // The target counts in the list without the moved profile: C from 2 to 4 makes ABDE, then ABDEC.
  // Both steps copy, so the shown list stays untouched.
  return profiles.toSpliced(from, 1).toSpliced(target, 0, profile);
}
