/*
 * Shortens an address to its host and last path segment, or another text to its two ends.
 */
import { cutText } from "../../../core/utils/text/cut_text.ts";

/** "code.ex…/geoip-ir": enough to tell the addresses of rule sets apart. */
export function shortenRuleSetUrl(text: string): string {
  const [, host, path = ""] = /^[a-z][a-z\d+.-]*:\/\/(?:[^/?#@]*@)?([^/?#:]+)[^/?#]*([^?#]*)/i.exec(text) ?? [];
  if (!host) return text.length > 20 ? `${cutText(text, 10)}…${text.slice(-10)}` : text;
  // Empty segments are skipped, so `/a/b/` gives `b`.
  const file = path.split("/").findLast((segment) => segment !== "");
  const place = host.length > 7 ? `${host.slice(0, 7)}…` : host;
  return file ? `${place}/${file.replace(/\.srs$/, "")}` : place;
}
