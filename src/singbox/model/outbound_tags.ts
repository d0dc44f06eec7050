import type { Translations } from "../../core/localization/translations.ts";

// The core composes the tags. What follows "§" is for the app: it is never shown.

export const visibleTag = (tag: string): string => tag.replace(/§.*$/s, "").trimEnd();

/** The tag under which a profile's configuration has the outbound. */
export const baseTag = (tag: string): string => (tag.split(" § ", 1)[0] as string).trim();

export const isHiddenTag = (tag: string): boolean => tag.includes("§hide§");

/** Whether the core made the group for a routing rule. */
export const isRuleGroupTag = (tag: string): boolean => tag.includes("§rule-");

/** The two groups that pick a proxy by themselves have names in the user's language. */
export function groupDisplayName(tag: string, { pages }: Translations): string {
  const { lowest, balanceGroup } = pages.settings.autoSelect;
  if (tag === "lowest") return lowest;
  return tag === "balance" ? balanceGroup : tag;
}
