/** Ends a text with "…" where it has more lines than that. */
export const cutAfter = (lines: number) =>
  ({ display: "-webkit-box", WebkitBoxOrient: "vertical", WebkitLineClamp: `${lines}`, overflow: "hidden" }) as const;
