export const profilesSorts = ["lastUpdate", "name", "manual"] as const;
export const sortModes = ["ascending", "descending"] as const;

export type ProfilesSort = (typeof profilesSorts)[number];
export type SortMode = (typeof sortModes)[number];

export interface ProfilesSortChoice {
  readonly by: ProfilesSort;
  readonly mode: SortMode;
}
