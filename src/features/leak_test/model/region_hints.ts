/** Where a hint comes from, the best first. */
export type RegionSource = "network" | "sim" | "timeZone" | "setting" | "language";

export interface RegionHint {
  readonly source: RegionSource;
  /** Two small letters. */
  readonly code: string;
}

/** In which country the user seems to be. */
export interface RegionHints {
  /** In the order of their sources, one of each at most. */
  readonly hints: readonly RegionHint[];
  readonly timeZone: string | null;
}

export const RegionHints = {
  /** The language alone says little: it counts when nothing else is known. */
  countries({ hints }: RegionHints): ReadonlySet<string> {
    const places = hints.filter(({ source }) => source !== "language");
    return new Set((places.length > 0 ? places : hints).map(({ code }) => code));
  },

  /** The country that most sources name, and of several the one with the best source. */
  primary(all: RegionHints): string | null {
    const votes = (code: string) => RegionHints.sourcesOf(all, code).length;
    const [best = null] = [...RegionHints.countries(all)].sort((a, b) => votes(b) - votes(a));
    return best;
  },

  sourcesOf: ({ hints }: RegionHints, code: string): readonly RegionSource[] =>
    hints.filter((hint) => hint.code === code).map(({ source }) => source),
};
