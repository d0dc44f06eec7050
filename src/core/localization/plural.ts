/**
 * Picks the text for a count from the forms a translation supplies, by a rule of the language or
 * else by the English split into one and other. Only "other" is required, as it is the last resort
 * on each path.
 */
export interface PluralForms {
  readonly zero?: string;
  readonly one?: string;
  readonly two?: string;
  readonly few?: string;
  readonly many?: string;
  readonly other: string;
}

/** The form for a count; `language` is a code such as "ru". */
export function choosePlural(language: string, count: number, forms: PluralForms): string {
  // Zero never reaches the rules: Ukrainian without a zero form gives "other", though slavic(0)
  // would say "many".
  if (count === 0) return forms.zero ?? (language === "fr" ? forms.one : undefined) ?? forms.other;
  return forms[rules[language]?.(count) ?? (count === 1 ? "one" : "other")] ?? forms.other;
}

type Rule = (count: number) => keyof PluralForms;

const slavic: Rule = (count) => {
  const ones = count % 10;
  // For 112 the rest is 12, and 12 / 10 truncates to 1: a teen, hence "many" although it ends in
  // 2.
  const isTeen = Math.trunc((count % 100) / 10) === 1;
  if (!Number.isInteger(count)) return "other";
  if (ones === 1 && !isTeen) return "one";
  return ones >= 2 && ones <= 4 && !isTeen ? "few" : "many";
};

/** Languages that count otherwise than English. */
const rules: Record<string, Rule | undefined> = {
  ar: (count) => {
    if (count === 1) return "one";
    if (count === 2) return "two";
    // 103 leaves 3, "few"; 111 leaves 11, "many"; 202 leaves 2, "other", as only a plain 2 is
    // "two".
    const rest = count % 100;
    if (rest >= 3 && rest <= 10) return "few";
    return rest >= 11 ? "many" : "other";
  },
  fr: (count) => {
    if (Math.trunc(count) === 1) return "one";
    return count % 1_000_000 === 0 ? "many" : "other";
  },
  ru: slavic,
  uk: slavic,
};
