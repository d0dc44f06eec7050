import { decodePercent, safeDecodeBase64 } from "../text/decode_text.ts";
import { addressHost } from "./address_host.ts";
import { normalizeUrlHost } from "./normalize_url_host.ts";
import { parseUrl } from "./parse_url.ts";

interface ProfileLink {
  /** Empty when the link has none. */
  readonly name: string;
  readonly url: string;
}

const importLink = /^(?:korvane|v2ray|v2rayn|v2rayng|clash|clashmeta|sing-box):\/\/import\/(.+)$/i;

/** Reads the links with which profiles are shared. Addresses stay as they are: servers tell apart what `URL` doesn't. */
export const LinkParser = {
  /** A plain web address. Blanks in the name after # become escapes, unless another link follows. */
  simple(text: string): ProfileLink | null {
    const [, address = "", name = ""] =
      /^((?:https?|ftp):\/\/[^\s/][^\s#]*)(#(?!.*\s\S+:\/\/).*)?$/i.exec(text.trim()) ?? [];
    // Where blanks aren't escaped, percent signs aren't either.
    const url = address + (/\s/.test(name) ? name.replace(/%(?![\da-f]{2})|\s/gi, encodeURIComponent) : name);
    const parsed = parseUrl(url);
    return parsed && { name: parsed.searchParams.get("name") ?? "", url };
  },

  /** A plain web address, or one inside a link that opens this app or a similar one. */
  parse(text: string): ProfileLink | null {
    const link = LinkParser.simple(text) ?? parseImportLink(text.trim()) ?? parseLinkWithUrl(text.trim());
    return link && { name: link.name, url: normalizeUrlHost(link.url) };
  },

  /** The host that a link's subscription or proxy has, and nothing of its secrets; none if it can't be read. */
  host(text: string): string | null {
    const link = LinkParser.parse(text);
    if (link) return addressHost(link.url);
    const [, encoded = ""] = /^[^:]+:\/\/([^?#]*)/.exec(importedText(text.trim())) ?? [];
    const server = safeDecodeBase64(encoded);
    const host = /"add"\s*:\s*"([^"]+)/.exec(server)?.[1] ?? server.replace(/^[^@]*@/, "");
    // What has neither is encoded in a way that only the core knows.
    return /[.:]/.test(host) ? addressHost(host) : null;
  },

  /** The address with the profile's name as its fragment, where other apps look for it. */
  generateSubShareLink(url: string, name: string): string {
    if (!parseUrl(url)) return "";
    return `${url.split("#", 1)[0]}#${encodeURIComponent(name.toWellFormed())}`;
  },
};

function parseImportLink(text: string): ProfileLink | null {
  const link = LinkParser.simple(importedText(text));
  return link && { name: "", url: link.url };
}

/** What an import link holds; nothing for any other text. */
export function importedText(text: string): string {
  const [, rest = ""] = importLink.exec(text) ?? [];
  return rest.includes("://") ? rest : (decodePercent(rest) ?? "");
}

function parseLinkWithUrl(text: string): ProfileLink | null {
  // `URL` drops line breaks, which would make one link of two.
  const parameters = /[\t\r\n]/.test(text) ? undefined : parseUrl(text)?.searchParams;
  const link = LinkParser.simple(parameters?.get("url") ?? "");
  return link && { name: parameters?.get("name") ?? "", url: link.url };
}
