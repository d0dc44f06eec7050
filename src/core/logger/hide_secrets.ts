import { maskLink } from "./mask_link.ts";

/** Such as "uuid=…", "Authorization: Bearer …" and the same in JSON, also in JSON within a text. */
const named =
  /((?:password|passwd|secret|token|uuid|authorization|(?:private|shared)[_-]?key)\\*["']?\s*[:=]\s*)(?:\\+"[^"]*"|"(?:[^"\\]|\\.)*"|(?:(?:basic|bearer) )?[^\s,;&}\]]+)/gi;

/** With many providers it is the key to a subscription. The places in the app's own code keep theirs. */
const linkPath = /(?<!\bfile)(:\/\/[^\s/?#"'\\]+\/)(?![^\s?#"'\\]*:\d+:\d+)[^\s?#"'\\)\]>]+/gi;

/** A text that may leave the device: people and the core write down more than the app does. */
export function hideSecrets(text: string): string {
  return text.split("\n").map(maskLink).join("\n").replace(linkPath, "$1***").replace(named, "$1***");
}
