import type { JsonValue } from "@bufbuild/protobuf";
import type { SubscriptionInfo } from "./subscription_info.ts";
import type { UserOverride } from "./user_override.ts";

/** A source of proxies that the user can activate. */
export type ProfileEntity = RemoteProfileEntity | LocalProfileEntity;
export type ProfileType = ProfileEntity["type"];

/** What a subscription's server said about it, by the names of its headers. */
export type ProfileHeaders = Readonly<Record<string, JsonValue>>;

interface AnyProfile {
  /** Also the name of its configuration file. */
  readonly id: string;
  /** The connection uses this one; no other profile is active. */
  readonly active: boolean;
  readonly name: string;
  readonly lastUpdate: Date;
  readonly populatedHeaders: ProfileHeaders | null;
  readonly userOverride: UserOverride | null;
  readonly pinned: boolean;
}

/** A subscription: its link is downloaded again from time to time. */
export interface RemoteProfileEntity extends AnyProfile {
  readonly type: "remote";
  /** May carry a user name and a password. */
  readonly url: string;
  /** None when it isn't updated on a schedule. */
  readonly options: ProfileOptions | null;
  readonly subInfo: SubscriptionInfo | null;
  readonly webPageUrl: string | null;
  readonly supportUrl: string | null;
}

/** A content that was given once. */
export interface LocalProfileEntity extends AnyProfile {
  readonly type: "local";
}

export interface ProfileOptions {
  /** Milliseconds, in whole hours. */
  readonly updateInterval: number;
}
