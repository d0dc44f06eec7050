import type { OutboundGroup } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";
import type { ProfileProxy } from "../../profile/model/profile_proxy.ts";
import { countOfKinds } from "../model/proxy_kinds.ts";
import { fasterOutsideRegions, testedCounts } from "../model/tested_counts.ts";
import { KeepTopProfile } from "./keep_top_profile.ts";

/** How the proxies that run were chosen; `short` when fewer answer than are wanted. */
type Mode = "chosen" | "top" | "short" | "working" | "all";

/** What the proxies of a running profile do, as far as the user has a say in it. */
export interface KeepTopState {
  readonly mode: Mode;
  /** Whether some proxies may have to sleep. */
  readonly isActive: boolean;
  /** While every proxy is tested once, to find those that stay awake. */
  readonly isPicking: boolean;
  /** The proxies that could run. */
  readonly eligible: number;
  readonly running: number;
  /** How many are wanted; 0 when that is no number. */
  readonly kept: number;
  readonly answering: number;
  readonly failed: number;
  /** Sleeping proxies that the choice of countries leaves out although they are faster. */
  readonly fasterElsewhere: number;
}

/** None where there is nothing to choose: a small profile that has always run all of its proxies. */
export function keepTopState(
  profile: ProfileEntity,
  proxies: readonly ProfileProxy[],
  group: Pick<OutboundGroup, "items" | "keepTopPicking">,
): KeepTopState | undefined {
  const awake = group.items.filter(
    ({ resting, isGroup, tagDisplay }) => !resting && !(isGroup && isOwnGroup(tagDisplay)),
  );
  const isChosen = KeepTopProfile.keepTags(profile).length > 0 && awake.length < proxies.length;
  const inForce = KeepTopProfile.withoutTags(profile);
  const keepTop = KeepTopProfile.keepTop(inForce);
  const countries = KeepTopProfile.keepTopCountries(inForce);
  const eligible = countOfKinds(
    proxies,
    KeepTopProfile.keepTopProtocols(inForce),
    KeepTopProfile.keepTopTransports(inForce),
  );
  const keepsTop = keepTop >= 1 && keepTop < eligible;
  const keepsWorking = keepTop === -2 || (keepTop <= 0 && countries.length > 0);
  const isActive = isChosen || keepsTop || keepsWorking || KeepTopProfile.keepsKinds(inForce);
  if (eligible === 0) return undefined; // not read yet, or not readable
  if (!isActive && !KeepTopProfile.offersKeepTop(profile, eligible)) return undefined;
  const isPicking = isActive && !isChosen && group.keepTopPicking;
  const running = isActive && !isPicking ? awake.length : eligible;
  const kept = Math.min(eligible, Math.max(0, keepTop));
  const modeOfCount = keepsWorking ? "working" : isActive && kept > 0 ? (running < kept ? "short" : "top") : "all";
  return {
    mode: isChosen ? "chosen" : modeOfCount,
    isActive,
    isPicking,
    eligible,
    running,
    kept,
    ...testedCounts(group.items),
    fasterElsewhere: isPicking ? 0 : fasterOutsideRegions(group.items, countries),
  };
}

/** The core's own groups pick among the others. */
const isOwnGroup = (name: string) => name === "lowest" || name === "balance";
