import type { RemoteProfileEntity } from "./profile_entity.ts";
import type { ProfileFailure } from "./profile_failure.ts";

export type ProfileUpdateStep = "waiting" | "updating" | "updated" | "failed";

export interface ProfileUpdateItem {
  readonly profile: RemoteProfileEntity;
  readonly step: ProfileUpdateStep;
  readonly error?: ProfileFailure | undefined;
  readonly failingSince?: Date | undefined;
  /** The network is to blame, not the subscription. */
  readonly isNetworkProblem?: boolean;
}

/** An update of all subscriptions that the user asked for. */
export interface ProfilesUpdateRun {
  /** None until the run is planned. */
  readonly items: readonly ProfileUpdateItem[] | null;
  /** Profiles that have no link to update from. */
  readonly localCount: number;
  readonly finished: boolean;
  /** Its dialog is open. */
  readonly expanded: boolean;
}

const patience = 3 * 24 * 3600 * 1000;

/** Whether a subscription has been failing for so long that it is left alone. */
export const gaveUp = (failingSince: Date | undefined, now = Date.now()): boolean =>
  failingSince !== undefined && now - failingSince.getTime() >= patience;

const itemsIn = ({ items }: ProfilesUpdateRun, step: ProfileUpdateStep) =>
  items?.filter((item) => item.step === step) ?? [];

export const ProfilesUpdateRun = {
  current: (run: ProfilesUpdateRun): ProfileUpdateItem | undefined => itemsIn(run, "updating")[0],
  total: ({ items }: ProfilesUpdateRun): number => items?.length ?? 0,
  updated: (run: ProfilesUpdateRun): number => itemsIn(run, "updated").length,
  failures: (run: ProfilesUpdateRun): readonly ProfileUpdateItem[] => itemsIn(run, "failed"),
  done: (run: ProfilesUpdateRun): number => itemsIn(run, "updated").length + itemsIn(run, "failed").length,
  /** The failures that the user may want to delete. */
  stale: (run: ProfilesUpdateRun): readonly ProfileUpdateItem[] =>
    itemsIn(run, "failed").filter(({ failingSince }) => gaveUp(failingSince)),
};
