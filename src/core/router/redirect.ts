import { decodePercent } from "../utils/decode_text.ts";
import { LinkParser } from "../utils/link_parser.ts";
import { encodeInQuery, splitLocation } from "./locations.ts";

interface Gates {
  readonly introCompleted: boolean;
  readonly loggedIn: boolean;
  /** Undefined until it is known. */
  readonly hasAnyProfile: boolean | undefined;
}

interface Redirection {
  readonly to: string;
  /** What the user is asked to add once that location is shown. */
  readonly profileLink?: string;
  /** What the home-screen widget asks for, once that location is shown. */
  readonly widgetCommand?: string;
}

const linkScheme = /^(?:korvane|v2ray|v2rayn|v2rayng|clash|clashmeta|sing-box):/i;

/**
 * Where to go instead of a location, which may also be a link of another app; null when it is fine. Nobody gets past
 * the intro and the login, and a link only ever leads into the app.
 */
export function redirect(location: string, { introCompleted, loggedIn, hasAnyProfile }: Gates): Redirection | null {
  const [path, query] = splitLocation(location);
  const link = linkScheme.test(location) ? location : query.get("url");

  if (introCompleted && !loggedIn) return path === "/login" ? null : { to: "/login" };
  if (!introCompleted) return { to: link ? `/intro?url=${encodeInQuery(link)}` : "/intro" };
  if (path === "/login") return { to: "/home" };

  if (!link) {
    if (path === "/intro") return { to: "/home" };
    return path.includes("chain-options") && hasAnyProfile === false ? { to: "/settings" } : null;
  }
  const { scheme, host, place } = readLink(link);
  if (host === "import" || (host && LinkParser.parse(link))) return { to: "/home", profileLink: link };
  if (path === "/intro") return { to: "/home" };
  if (scheme === "korvane" && host === "widget") {
    const widgetCommand = decodePercent(place.slice(1).replace(/\?.*/, "")) ?? "";
    return { to: /^proxies(\/|$)/.test(widgetCommand) ? "/home/proxies" : "/home", widgetCommand };
  }
  return { to: place };
}

/** The place is never another site's: a path that begins with two slashes would lead there. */
function readLink(link: string) {
  const [, scheme = "", host = "", place = ""] = /^(?:([\w+.-]+):)?(?:\/\/([^/?#]*))?([^#]*)/.exec(link) ?? [];
  return { scheme: scheme.toLowerCase(), host: host.toLowerCase(), place: `/${place.replace(/^[/\\]+/, "")}` };
}
