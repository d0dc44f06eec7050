/*
 * Keeps the progress of an update run in memory; null means that there is none to show. A run goes
 * through begin, plan, a step for each change of a profile, and finish. All changes after begin
 * are merged into the state by one helper, which does nothing while the state is null, so a step
 * that comes after dismiss can't bring the run back.
 */
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";
import type { RemoteProfileEntity } from "../model/profile_entity.ts";
import type { ProfilesUpdateRun, ProfileUpdateItem, ProfileUpdateStep } from "../model/profiles_update_run.ts";

/** The latest update of all subscriptions, until the user has seen how it ended. */
export class ProfilesUpdateRunNotifier extends Notifier<ProfilesUpdateRun | null> {
  build(): ProfilesUpdateRun | null {
    return null;
  }

  get isRunning(): boolean {
    return this.state !== null && !this.state.finished;
  }

  begin(): void {
    // Null items mean that the profiles aren't known yet, unlike an empty list.
    this.state = { items: null, localCount: 0, finished: false, expanded: false };
  }

  plan(profiles: readonly RemoteProfileEntity[], localCount: number): void {
    this.#change({ items: profiles.map((profile) => ({ profile, step: "waiting" })), localCount });
  }

  step(id: string, step: ProfileUpdateStep, outcome: Omit<ProfileUpdateItem, "profile" | "step"> = {}): void {
    const items = this.state?.items ?? [];
    // An id that isn't in the run changes nothing. Details from earlier steps stay unless the
    // outcome replaces them.
    this.#change({ items: items.map((item) => (item.profile.id === id ? { ...item, ...outcome, step } : item)) });
  }

  finish(): void {
    // A run that ends before its plan gets an empty list, so a finished run has items.
    this.#change({ items: this.state?.items ?? [], finished: true });
  }

  setExpanded(expanded: boolean): void {
    this.#change({ expanded });
  }

  /** Its dialog was closed; a run that goes on does so in the background. */
  closed(): void {
    if (this.isRunning) this.setExpanded(false);
    else this.dismiss();
  }

  dismiss(): void {
    this.state = null;
  }

  /** Drops profiles that were deleted. */
  forget(ids: ReadonlySet<string>): void {
    // Before the plan the items stay null.
    this.#change({ items: this.state?.items?.filter(({ profile }) => !ids.has(profile.id)) ?? null });
  }

  #change(change: Partial<ProfilesUpdateRun>) {
    if (this.state) this.state = { ...this.state, ...change };
  }
}

export const profilesUpdateRunProvider = notifierProvider(() => new ProfilesUpdateRunNotifier());
