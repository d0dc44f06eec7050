import type { ProfileEntity, RemoteProfileEntity } from "./profile_entity.ts";
import { gaveUp } from "./profiles_update_run.ts";
import { SubscriptionInfo } from "./subscription_info.ts";

/** A subscription that no longer works. */
export interface InactiveProfile {
  readonly profile: RemoteProfileEntity;
  readonly reason: "expired" | "noTraffic" | "updateFailing";
  readonly since?: Date;
  /** The network is to blame, not the subscription. */
  readonly isNetworkProblem?: boolean;
}

/** `failingSince` tells by a profile's id since when its updates fail; `failingOnNetwork` holds ids too. */
export function findInactiveProfiles(
  profiles: readonly ProfileEntity[],
  failingSince: ReadonlyMap<string, Date>,
  failingOnNetwork: readonly string[],
): readonly InactiveProfile[] {
  return profiles.flatMap((profile): InactiveProfile[] => {
    if (profile.type !== "remote") return [];
    const { id, subInfo, lastUpdate } = profile;
    if (subInfo && SubscriptionInfo.isExpired(subInfo)) return [{ profile, reason: "expired", since: subInfo.expire }];
    if (subInfo && SubscriptionInfo.ratio(subInfo) === 1) return [{ profile, reason: "noTraffic" }];
    const since = failingSince.get(id);
    const isFailing = since && since >= lastUpdate && gaveUp(since);
    return isFailing
      ? [{ profile, reason: "updateFailing", since, isNetworkProblem: failingOnNetwork.includes(id) }]
      : [];
  });
}
