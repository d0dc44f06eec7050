import type { Generated, Insertable, Selectable, Updateable } from "kysely";
import type { AppProxyMode } from "../model/app_proxy_mode.ts";

export interface Tables {
  readonly profileEntries: ProfileEntriesTable;
  readonly appProxyEntries: AppProxyEntriesTable;
}

interface ProfileEntriesTable {
  readonly id: string;
  readonly type: "remote" | "local";
  readonly active: boolean;
  readonly name: string;
  readonly url: string | null;
  readonly lastUpdate: Date;
  /** Seconds. */
  readonly updateInterval: number | null;
  readonly upload: number | null;
  readonly download: number | null;
  readonly total: number | null;
  readonly expire: Date | null;
  readonly webPageUrl: string | null;
  readonly supportUrl: string | null;
  readonly populatedHeaders: string | null;
  readonly userOverride: string | null;
  readonly pinned: Generated<boolean>;
  readonly sortIndex: number | null;
}

interface AppProxyEntriesTable {
  readonly mode: AppProxyMode;
  readonly pkgName: string;
  /** The bits of `PkgFlag`. */
  readonly flags: Generated<number>;
}

/** What is known of an app in one mode, as the bits of one number. The user's own two exclude each other. */
export const PkgFlag = {
  userSelection: 1,
  /** The user keeps it off, whatever the automatic selection says. */
  forceDeselection: 2,
  autoSelection: 4,
} as const;

export type PkgFlag = (typeof PkgFlag)[keyof typeof PkgFlag];

export type ProfileEntry = Selectable<ProfileEntriesTable>;
/** Some columns of a row: null is a value, a column that is left out stays as it is. */
export type ProfileEntriesCompanion = Updateable<ProfileEntriesTable>;
export type NewProfileEntry = Insertable<ProfileEntriesTable>;
export type AppProxyEntry = Selectable<AppProxyEntriesTable>;
