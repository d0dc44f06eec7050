/** What of a configuration is hidden from the user: nothing, some values, or all of it. */
type ProfileProtection = "none" | "fields" | "full";

export interface ProfileLock {
  readonly protection: ProfileProtection;
  /** The subscription's link itself is encrypted. */
  readonly encryptedLink: boolean;
}

const encryptedPrefixes = ["kenc://", "korvane-enc:"];
const lockedField = '"_enc"';

/** A content without any of these texts is not protected. */
export const protectionMarks = [...encryptedPrefixes, lockedField];

export function hasEncryptedConfigPrefix(text: string): boolean {
  return encryptedPrefixes.some((prefix) => text.startsWith(prefix));
}

export function stripEncPrefix(text: string): string {
  const prefix = encryptedPrefixes.find((prefix) => text.startsWith(prefix)) ?? "";
  return text.slice(prefix.length);
}

export function isEncryptedLink(text: string): boolean {
  return hasEncryptedConfigPrefix(text.trimStart());
}

export function protectionOfContent(text: string): ProfileProtection {
  const [first = ""] = contentLines(text);
  if (hasEncryptedConfigPrefix(first)) return "full";
  return text.trimStart().startsWith("{") && text.includes(lockedField) ? "fields" : "none";
}

/** One by one, since the text may be long: all but empty lines and comments. */
function* contentLines(text: string) {
  for (const [line] of text.matchAll(/[^\n]+/g)) {
    if (!/^\s*(?:#|\/\/|$)/.test(line)) yield line.trim();
  }
}
