import { isIpv6 } from "../utils/addresses/ip_address.ts";
import { maskLink } from "./mask_link.ts";

/**
 * What is hidden in a text that leaves the device. What the user has typed loses only what opens something: it tells
 * which site or server the trouble is with. Logs that the user exports by hand keep their addresses, which are what they
 * are read for. Reports don't: they may become public, and those who block servers read along.
 */
export type Redaction = "typed" | "secrets" | "secretsAndAddresses";

export function redact(text: string, level: Redaction): string {
  const masked = text.split("\n").map(maskLink).join("\n");
  const withoutKeys = level === "typed" ? masked.replace(typedKey, hidden) : masked.replace(linkPath, `$1${hidden}`);
  const withoutSecrets = withoutKeys.replace(namedSecret, `$1${hidden}`);
  return level === "secretsAndAddresses" ? hideAddresses(withoutSecrets) : withoutSecrets;
}

const hidden = "***";

/** Such as "uuid=…", "Authorization: Bearer …" and the same in JSON, also in JSON within a text. */
const namedSecret =
  /((?:pass(?:word|wd|phrase)|secret|token|uuid|psk|auth(?:orization|[_-]?str|(?=\\*"))|(?:private|shared)[_-]?key)\\*["']?\s*[:=]\s*)(?:\\+"[^"]*"|"(?:[^"\\]|\\.)*"|(?:(?:basic|bearer) )?[^\s,;&}\]]+)/gi;

/** With many providers it is the key to a subscription. The places in the app's own code keep theirs. */
const linkPath = /(?<!\bfile)(:\/\/[^\s/?#"'\\]+\/)(?![^\s?#"'\\]*:\d+:\d+)[^\s?#"'\\)\]>]+/gi;

/**
 * A UUID, a long run of letters and digits, a part of a link's path that looks like a subscription's token, and the login
 * in front of a proxy's address.
 */
const typedKey =
  /[\da-f]{8}(?:-[\da-f]{4}){3}-[\da-f]{12}|(?=[a-z]*\d)[a-z\d]{16,}[\w-]*|(?<=\w\.[a-z]+(?::\d+)?\/(?:\S*\/)?)(?=[a-z_-]*\d)[\w-]{16,}|[^\s:/@]+:[^\s/@]+(?=@[^\s:@]+:\d)/gi;

/** But for those that end in zeros: they are nobody's, and browsers write their version so. */
const ipv4 = /(?<![\d.])(?!\d+(?:\.0){3}\b)\d{1,3}(?:\.\d{1,3}){3}(?!\.?\d)/g;
const maybeIpv6 = /(?<!\w)[\da-f]{0,4}:[\da-f:]{1,46}(?![\w:])/gi;
const mailUser = /(?<![\w.+%-])[\w.+%-]+(?=(?:@|%40)[\w.-]{0,253}\.[a-z]{2})/gi;
const dottedName = /(?<![\w-])[\w-]+(?:\.[\w-]+)+/g;

/** The lines of stack traces: their packages and files look like hosts, but they hold nothing of the user's. */
const stackFrames = [
  /^\s+at [\w$.<>/-]+\([\w$. -]*(?::\d+)?\)$/, // Java
  /^\s+at .*:\d+:\d+\)?$/, // JavaScript
  /^[\w./*()[\]%-]+\((?:0x[\da-f]+\b|[{}, .?_])*\)$/, // Go: a function with its arguments
  /^created by [\w./*()[\]%-]+(?: in goroutine \d+)?$/,
  /^\s+\S+\.(?:go|s):\d+(?: \w*[+=]0x[\da-f]+)*$/, // Go: its file
  /^\s*(?:native: )?#\d+ pc [\da-f]+ /, // native code
];

/** Outside of stack traces, every name with dots counts as a host unless it has one of these forms. */
const codeNames = [
  /^[\w-]+\.(?:go|java|kt|cpp|[jt]sx?|json|log|txt|bin|apk)$/, // a file; ".cc", ".rs" and ".so" end hosts, too
  /^(?:[a-z][a-z\d_]*\.)+[A-Z](?=\w*[a-z_])\w{4,}$/, // a class in its package
  /^(?:app|infra|boot|core)\.(?:[A-Z]\w*|bootstrap|core|service|config|singbox)$/, // a logger
  /^com\.korvane\./,
];

/** Such as "java.lang.String.length", which is code only in front of its bracket. */
const method = /^(?:[a-z][a-z\d_]*\.)*[A-Z][a-z]\w*\.\w+$/;

function hideAddresses(text: string): string {
  return text
    .replace(ipv4, hidden)
    .replace(maybeIpv6, hideIpv6)
    .replace(/.+/g, (line) => (stackFrames.some((frame) => frame.test(line)) ? line : hideNames(line)));
}

/** A port or the colon of a sentence may follow the address. */
function hideIpv6(found: string): string {
  // Every line of a log has a time of day, and the real check is slow.
  if (!found.includes("::") && found.split(":").length < 8) return found;
  const address = [found, found.replace(/:$/, ""), found.replace(/:\d+:?$/, "")].find(isIpv6);
  return address ? hidden + found.slice(address.length) : found;
}

function hideNames(line: string): string {
  return line.replace(mailUser, hidden).replace(dottedName, (name, start: number, whole: string) => {
    const isCall = whole[start + name.length] === "(" && method.test(name);
    const isCode = isCall || codeNames.some((form) => form.test(name));
    return isCode || !/\.[a-z]{2}/i.test(name) ? name : hidden;
  });
}
