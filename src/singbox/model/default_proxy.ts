import type { Translations } from "../../core/localization/translations.ts";

const names = {
  lowest: "lowest",
  stable: "stable",
  spread: "spread",
  firstAlive: "first-alive",
  gaming: "gaming",
  streaming: "streaming",
} as const;

export type DefaultProxy = keyof typeof names;

/** The goal by which the core picks a proxy. */
export const DefaultProxy = {
  values: Object.keys(names) as readonly DefaultProxy[],
  names,

  /** A group that balances can't keep to the fastest proxy. */
  balanceGroupMode: (goal: DefaultProxy): DefaultProxy => (goal === "lowest" ? "spread" : goal),

  present: (goal: DefaultProxy, t: Translations): string => t.pages.settings.autoSelect[goal],
  describe: (goal: DefaultProxy, t: Translations): string => t.pages.settings.autoSelect[`${goal}Description`],
};
