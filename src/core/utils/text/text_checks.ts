import { isIpv4, isIpv6 } from "../addresses/ip_address.ts";

/** Whether a person may have meant it as a web address; `LinkParser` tells what really is one. */
export function isUrl(text: string): boolean {
  return url.test(text.trim().toLowerCase());
}

// Repeats are bounded where they are nested: the text may be megabytes of anything.
const letter = "a-z\\u00a1-\\uffff";
const label = `[${letter}\\d](?:[${letter}\\d-]*[${letter}\\d])?`;
const host = `(?:\\d{1,3}(?:\\.\\d{1,3}){3}|(?:${label}\\.){1,127}[${letter}]{2})`;
const url = new RegExp(`^(?:https?|ftp)://(?:[^\\s/?#]+@)?${host}`);

export function isDomain(text: string): boolean {
  return text.includes(".") && !text.includes("_") && isDomainSuffix(text) && !text.startsWith(".");
}

/** Also a single label, and one with a dot before it. */
export function isDomainSuffix(text: string): boolean {
  const labels = text.replace(/^\./, "").split(".");
  return labels.every((label) => /^[a-zA-Z\d\-_]+$/.test(label)) && /^[^_]{2,}$/.test(labels.at(-1) ?? "");
}

/** An address, or a range such as "10.0.0.0/8". */
export function isIpCidr(text: string): boolean {
  const [address = "", prefix = "0", ...rest] = text.split("/", 3);
  const isVersion6 = address.includes(":");
  if (rest.length > 0 || !(isVersion6 ? isIpv6(address) : isIpv4(address))) return false;
  return /^(0|[1-9]\d{0,2})$/.test(prefix) && Number(prefix) <= (isVersion6 ? 128 : 32);
}

/** "443", or "1000:2000". */
export function isPortOrPortRange(text: string): boolean {
  const ports = text.split(":", 3);
  return ports.length <= 2 && ports.every((port) => /^[1-9]\d{0,4}$/.test(port) && Number(port) <= 65535);
}

export function isProcessName(text: string): boolean {
  return text !== "" && !text.includes("\\");
}

export function isProcessPath(text: string): boolean {
  if (text.startsWith("/")) return !text.slice(1).split("/").includes("");
  const [drive = "", ...names] = text.split("\\");
  return (
    /^[a-z]:$/i.test(drive) &&
    names.every((name) => /^[^<>:"/|?*]+$/.test(name)) &&
    /[^\s.]\.(exe|bat|cmd|com)$/i.test(names.at(-1) ?? "")
  );
}

/** Whether the core's expression engine takes it, which knows no look-around and no references to groups. */
export function isProxyFilter(text: string): boolean {
  if (text.trim() === "") return true;
  if (/\(\?<?[=!]/.test(text) || unknownEscape.test(text.replaceAll("\\\\", "__"))) return false;
  const translated = text
    .replace(/\(\?[imsU]*(?:-[imsU]*)?:/g, "(?:")
    .replace(/\(\?[imsU]+(?:-[imsU]*)?\)/g, "")
    .replaceAll("(?P<", "(?<")
    // Unlike `RegExp`, the engine also repeats the start and the end of a text, as in "^*.example.com".
    .replace(/\\.|[\^$](?=[*+?{])/gs, (part) => (part.length > 1 ? part : `\\${part}`));
  try {
    new RegExp(translated);
    return true;
  } catch {
    return false;
  }
}

const unknownEscape = /\\(?:$|[^\0-\x7f]|(?![afnrtvxdDsSwWbBAzpPQE0-7])[a-zA-Z\d]|[1-7](?![0-7]))/;
