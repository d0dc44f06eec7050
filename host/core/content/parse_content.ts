import { ResponseCode } from "../../../src/korvanecore/generated/kcommon/common_pb.ts";
import { lockedLine, lockModeOf, type TextLock } from "../locked_text.ts";
import { type Entry, entriesOf, fullConfiguration, parseObject } from "./configuration.ts";
import { decodeBase64 } from "./decode.ts";
import { parseOpenvpn } from "./openvpn_text.ts";
import { parseProxyLink } from "./proxy_link.ts";
import { parseWireguard } from "./wireguard_text.ts";

/** Why a content makes no profile, in words for the user. */
export class UnusableContent extends Error {
  readonly code: ResponseCode;

  constructor(message: string, code: ResponseCode = ResponseCode.FAILED) {
    super(message);
    this.code = code;
  }
}

/** The configuration that is stored for what a provider or the user gave; a protected one stays as it is. */
export function parseContent(given: string): string {
  const text = plainText(given);
  if (!text) throw new UnusableContent("the content is empty");
  if (isWebPage(text)) throw new UnusableContent("the content is a web page");
  if (lockedLine(text)) return text;
  const configuration = parseObject(text);
  if (configuration) {
    const servers = [...entriesOf(configuration, "outbounds"), ...entriesOf(configuration, "endpoints")];
    checkDetours(servers, entriesOf(fullConfiguration(configuration), "outbounds"));
    if (servers.length > 0 || hasLockedValues(text)) return text;
  }
  const found = configuration ? {} : findServers(text);
  if (!found.outbounds?.length && !found.endpoints?.length) throw new UnusableContent("the content holds no server");
  return JSON.stringify(found, null, 2);
}

/** Makes a protected content readable for good. */
export function unlockContent(text: string, password: string, lock: TextLock) {
  const wrong = new UnusableContent("the password is wrong", ResponseCode.AUTH_NEED);
  const line = lockedLine(text);
  const whole = line && (lock.open(line) ?? lock.open(line, password));
  const fields = !line && hasLockedValues(text) ? lock.openFields(text) : undefined;
  const opened = whole || fields;
  if (!opened) {
    if (line && lockModeOf(line) === "open") throw wrong;
    if (line || hasLockedValues(text)) throw new UnusableContent("the content was encrypted for another app");
    throw new UnusableContent("the content is not protected");
  }
  if (!opened.password) throw new UnusableContent("the content was locked without a password");
  if (opened.password !== password) throw wrong;
  return "content" in opened ? opened.content : JSON.stringify(opened.configuration, null, 2);
}

export function hasLockedValues(text: string) {
  return text.trimStart().startsWith("{") && text.includes('"_enc"');
}

function checkDetours(servers: readonly Entry[], outbounds: readonly Entry[]) {
  const tags = new Set([...servers, ...outbounds].map(({ tag }) => tag));
  const lost = servers.find(({ detour }) => typeof detour === "string" && detour !== "" && !tags.has(detour));
  if (lost) throw new UnusableContent(`the detour of "${lost.tag}" is not found: ${lost.detour}`);
}

function findServers(text: string): { outbounds?: Entry[]; endpoints?: Entry[] } {
  if (text.includes("[Interface]")) return { endpoints: numbered([parseWireguard(text)]) };
  if (/^\s*remote\s/m.test(text)) return { endpoints: numbered([parseOpenvpn(text)]) };
  return { outbounds: numbered(linesOf(text).flatMap(linksOf).map(parseProxyLink)) };
}

/** Names repeat within a list; tags must not. */
function numbered(entries: (Entry | undefined)[]) {
  return entries
    .filter((entry) => entry !== undefined)
    .map((entry, i) => ({ ...entry, tag: `${entry.tag} § ${i + 1}` }));
}

function linesOf(text: string) {
  return text
    .split("\n")
    .map((line) => line.trim())
    .filter((line) => line && !line.startsWith("#") && !line.startsWith("//"));
}

/** A line is a link, or Base64 of one or more. */
function linksOf(line: string) {
  return line.includes("://") ? [line] : linesOf(decodeBase64(line) ?? "");
}

/** Subscriptions mostly come as Base64 of the whole, in one line or wrapped. */
function plainText(given: string) {
  const text = given.replace("\uFEFF", "").trim();
  const lines = linesOf(text);
  const areLinks = lines.length > 1 && lines.every((line) => /^[a-z][\w+.-]*:\/\//i.test(decodeBase64(line) ?? ""));
  return areLinks ? text : (decodeBase64(lines.join(""))?.trim() ?? text);
}

function isWebPage(text: string) {
  const start = text.slice(0, 512).toLowerCase();
  return start.startsWith("<!doctype html") || (start.startsWith("<") && start.includes("<html"));
}
