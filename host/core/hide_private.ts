import { isIP } from "node:net";

const hidden = "hidden";

/** What follows a telling key: a text in JSON, also in JSON within a text, a list, an object, or a word. */
const secret =
  /((?:password|secret|key|uuid|psk|auth_str)[\w-]{0,40}(?:\\*["'])?\s*[:=]\s*)(\\+"[^"]*"|"(?:[^"\\]|\\.)*"|\[[^\]]*\]|\{[^{}]*\}|[^\s,;&}\]]+)/gi;
const userInfo = /(:\/\/)[^\s/@"]+@/g;
const mailUser = /(?<![\w.+-])[\w.+-]+(?=@[\w.-]{0,253}\.[a-z]{2})/gi;
/** Where a subscription has its token; places in code end in a line. */
const linkPath = /(:\/\/[^\s/?#"]+\/)(?![^\s"]*:\d+:\d+)[^\s"]+/g;
const ipv4 = /(?<![\d.])\d{1,3}(?:\.\d{1,3}){3}(?!\.?\d)/g;
const ipv6 = /(?<![\w:])[\da-f:]{2,45}(?![\w:])/gi;
/** Not the app's own "ConnectionStatus.connected()". */
const word = /[\p{L}\p{N}._-]+(?![\p{L}\p{N}._(-])/gu;
const domain = /^(?:[\p{L}\p{N}_-]+\.)+(?:xn--[a-z\d-]+|\p{Ll}{2,}|\p{Lu}{2,}|\p{Lo}{2,})\.?$/u;
/** What looks like a domain name, but ends as files and loggers do. */
const noDomain = /\.(?:json|log|txt|go|java|kt|[jt]sx?|bootstrap|core|service|config|singbox)\.?$/;

/** A text that may leave the device: without addresses, domain names and secrets. */
export function hidePrivate(text: string) {
  return text
    .replace(secret, (_, key: string, value: string) => key + (/^\\*["[{]/.exec(value) ? quoted(value) : hidden))
    .replace(userInfo, `$1${hidden}@`)
    .replace(mailUser, hidden)
    .replace(linkPath, `$1${hidden}`)
    .replace(ipv4, hidden)
    .replace(ipv6, (found) => (isIP(found) || isIP(found.slice(0, -1)) ? hidden : found))
    .replace(word, (found) => (found.includes(".") && domain.test(found) && !noDomain.test(found) ? hidden : found));
}

function quoted(value: string) {
  const quote = /^\\+"/.exec(value)?.[0] ?? '"';
  return quote + hidden + quote;
}
