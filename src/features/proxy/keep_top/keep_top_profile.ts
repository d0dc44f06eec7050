import { keepTopHeader, keepTopOf } from "../../profile/data/profile_override.ts";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";
import type { UserOverride } from "../../profile/model/user_override.ts";

type Profile = Pick<ProfileEntity, "populatedHeaders" | "userOverride">;
type Texts = readonly string[];

/** Choices that leave no proxy out. */
export const everyProxy: UserOverride = {
  keepTop: -1,
  keepTags: undefined,
  keepTopCountries: undefined,
  keepTopProtocols: undefined,
  keepTopTransports: undefined,
};

/** Which of its proxies a profile keeps awake, by the user's choices and what the subscription asks for. */
export const KeepTopProfile = {
  /** The number of the fastest; -1 stands for all, -2 for all that work. */
  keepTop: (profile: Profile): number => keepTopOf(profile),

  /** The tags of those that the user picked by hand; only they run then. */
  keepTags: ({ userOverride }: Profile): Texts => userOverride?.keepTags ?? [],

  /** The tags of those that stay awake whatever their delay. */
  keepTopPinned: ({ userOverride }: Profile): Texts => userOverride?.keepTopPinned ?? [],

  keepTopCountries: ({ userOverride }: Profile): Texts => userOverride?.keepTopCountries ?? [],
  keepTopProtocols: ({ userOverride }: Profile): Texts => userOverride?.keepTopProtocols ?? [],
  keepTopTransports: ({ userOverride }: Profile): Texts => userOverride?.keepTopTransports ?? [],

  /** Whether only proxies of some protocols or transports take part. */
  keepsKinds: (profile: Profile): boolean =>
    KeepTopProfile.keepTopProtocols(profile).length > 0 || KeepTopProfile.keepTopTransports(profile).length > 0,

  /** Whether the core decides by its tests which ones sleep. */
  keepsTop(profile: Profile): boolean {
    if (KeepTopProfile.keepTags(profile).length > 0) return false;
    const count = KeepTopProfile.keepTop(profile);
    return count > 0 || count === -2 || KeepTopProfile.keepTopCountries(profile).length > 0;
  },

  /** Whether the proxy stays awake because the user wants it, whatever its delay. */
  isPinned: (profile: Profile, tag: string): boolean =>
    KeepTopProfile.keepsTop(profile) && KeepTopProfile.keepTopPinned(profile).includes(tag),

  /** The count, countries and kinds that are in force: picks by hand overrule the stored ones, even if all are picked. */
  withoutTags: (profile: ProfileEntity): ProfileEntity =>
    KeepTopProfile.keepTags(profile).length > 0
      ? { ...profile, userOverride: { ...profile.userOverride, ...everyProxy } }
      : profile,

  /** Whether the choice is worth showing for so many proxies. */
  offersKeepTop: (profile: Profile, count: number): boolean =>
    count > 50 ||
    typeof profile.userOverride?.keepTop === "number" ||
    KeepTopProfile.keepTags(profile).length > 0 ||
    KeepTopProfile.keepsKinds(profile) ||
    keepTopHeader(profile.populatedHeaders) !== null,
};
