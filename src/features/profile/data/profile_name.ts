import { cutText } from "../../../core/utils/text/cut_text.ts";
import { decodeBase64, decodePercent } from "../../../core/utils/text/decode_text.ts";
import type { ProfileEntity } from "../model/profile_entity.ts";
import { isEncryptedLink } from "../model/profile_lock.ts";
import { protocol } from "./protocol.ts";
import { headerText } from "./subscription_headers.ts";

/** A name of thousands of characters freezes every page that shows it. */
const longestName = 200;

/** As the user calls the profile, or else its provider; failing both, after its link or its content. */
export function profileName(profile: ProfileEntity, content: string): string {
  const header = (key: string) => headerText(profile.populatedHeaders, key);
  const name =
    profile.userOverride?.name?.trim() ||
    decodeTitle(header("profile-title")) ||
    filenameFromContentDisposition(header("content-disposition")) ||
    (profile.type === "remote"
      ? nameInLink(profile.url) || "Remote Profile"
      : profile.name.trim() || protocol(content));
  return cutText(name, longestName).trimEnd();
}

function decodeTitle(title: string): string {
  const text = title.startsWith("base64:") ? (decodeBase64(title.slice(7)) ?? "") : decodeMimeEncodedWords(title);
  return text.trim();
}

/** Text outside ASCII as mail headers have it: "=?UTF-8?B?2LPZhNin2YU=?=". */
function decodeMimeEncodedWords(text: string): string {
  return text.replace(/=\?[^?]+\?([bq])\?([^?]*)\?=/gi, (word, encoding: string, encoded: string) => {
    const decoded = encoding.toLowerCase() === "b" ? decodeBase64(encoded) : decodeQuotedPrintable(encoded);
    return decoded ?? word;
  });
}

const decodeQuotedPrintable = (text: string) =>
  decodePercent(
    text
      .replaceAll("_", " ")
      .replaceAll("%", "%25")
      .replace(/=([\da-f]{2})/gi, "%$1"),
  );

function filenameFromContentDisposition(header: string): string {
  const extended = /filename\*\s*=\s*(?:[^']*'[^']*')?([^;]+)/i.exec(header)?.[1];
  const quoted = /filename="([^"]*)"/.exec(header)?.[1];
  return (decodePercent(extended ?? "") || quoted || "").trim();
}

/** Its fragment, or the last part of its path. */
function nameInLink(url: string): string {
  if (isEncryptedLink(url)) return "";
  const [, address = "", fragment = ""] = /^([^?#]*)[^#]*#?(.*)$/s.exec(url) ?? [];
  const path = address.replace(/^[^/]*\/\/(?:[^/]*@)?/, "");
  const name = decodePercent(fragment) ?? fragment;
  return name.trim() || path.slice(path.lastIndexOf("/") + 1).replace(/\.(?:json|yaml|yml|txt).*/s, "");
}
