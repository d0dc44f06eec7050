export const proxyFilterModes = ["all", "contains", "exact", "regex"] as const;

export type ProxyFilterMode = (typeof proxyFilterModes)[number];

/** Which proxies a rule may use, as a person says it; the rule has it as an expression on their names. */
export interface ProxyFilter {
  readonly mode: ProxyFilterMode;
  readonly text: string;
}

const special = /[\\.+*?()|[\]{}^$]/g;
const escaped = /\\([\\.+*?()|[\]{}^$])/g;

export const ProxyFilter = {
  parse(expression: string): ProxyFilter {
    const text = expression.trim();
    if (!text) return { mode: "all", text: "" };
    const exact = /^\^(.+)(?<!\\)\$$/s.exec(text)?.[1];
    const name = exact ? readLiteral(exact) : null;
    if (name) return { mode: "exact", text: name };
    const part = readLiteral(text);
    return part === null ? { mode: "regex", text } : { mode: "contains", text: part };
  },

  toRegex({ mode, text }: ProxyFilter): string {
    const wanted = text.trim();
    if (!wanted || mode === "all") return "";
    if (mode === "regex") return wanted;
    const literal = wanted.replace(special, "\\$&");
    return mode === "exact" ? `^${literal}$` : literal;
  },
};

/** None for an expression that means more than its letters. */
function readLiteral(expression: string): string | null {
  const rest = expression.replace(escaped, "");
  return rest.search(special) < 0 ? expression.replace(escaped, "$1") : null;
}
