/**
 * What a test found. `pending` is still to come, `unsure` is an address that may or may not be the user's,
 * `unknown` a test that did not finish.
 */
export type LeakVerdict = "pending" | "safe" | "unsure" | "leak" | "unknown";

const worstFirst = ["pending", "leak", "unsure", "unknown"] as const;

export const LeakVerdict = {
  /** What they mean together: nothing is said before all are known, and one leak is a leak. */
  worst: (verdicts: readonly LeakVerdict[]): LeakVerdict =>
    worstFirst.find((verdict) => verdicts.includes(verdict)) ?? "safe",
};
