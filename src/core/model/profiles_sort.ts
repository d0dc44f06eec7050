/*
 * Defines by what and in which direction profiles can be sorted, and gives the texts that present
 * a choice. The union types come from the arrays, so an entry added there widens its type as well.
 */
import type { Translations } from "../localization/translations.ts";

export const profilesSorts = ["lastUpdate", "name", "manual"] as const;
export const sortModes = ["ascending", "descending"] as const;

export type ProfilesSort = (typeof profilesSorts)[number];
export type SortMode = (typeof sortModes)[number];

export interface ProfilesSortChoice {
  readonly by: ProfilesSort;
  readonly mode: SortMode;
}

export const ProfilesSort = {
  present: (sort: ProfilesSort, { dialogs }: Translations): string => dialogs.sortProfiles.sort[sort],

  /** None for the user's own order, which has no direction. */
  directionLabel(sort: ProfilesSort, mode: SortMode, { dialogs }: Translations): string | undefined {
    const { newestFirst, oldestFirst } = dialogs.sortProfiles.direction;
    if (sort === "name") return mode === "ascending" ? "A → Z" : "Z → A";
    // Ascending times begin with the smallest, so "ascending" gives `oldestFirst` here.
    if (sort === "lastUpdate") return mode === "ascending" ? oldestFirst : newestFirst;
    return undefined;
  },
};
