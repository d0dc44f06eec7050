/** Whole numbers from `min` to `max`, where either end may be open. */
export interface OptionalRange {
  readonly min?: number | undefined;
  readonly max?: number | undefined;
}

export const OptionalRange = {
  /** "5-10"; a single number is the minimum. */
  parse(text: string): OptionalRange {
    const parts = /^(\d{1,15})(?:-(\d{1,15}))?$/.exec(text);
    if (!parts) throw new Error(`Invalid range: ${text}`);
    const [, min, max] = parts;
    return { min: Number(min), max: max === undefined ? undefined : Number(max) };
  },

  tryParse(text: string): OptionalRange | null {
    try {
      return OptionalRange.parse(text);
    } catch {
      return null;
    }
  },

  format({ min, max }: OptionalRange): string {
    return [min, max].filter((bound) => bound !== undefined).join("-");
  },
};
