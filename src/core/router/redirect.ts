import { LinkParser } from "../utils/addresses/link_parser.ts";
import { decodePercent } from "../utils/text/decode_text.ts";
import { encodeInQuery, splitLocation } from "./locations.ts";

interface Gates {
  readonly introCompleted: boolean;
  readonly loggedIn: boolean;
  /** The value is undefined until the profiles are loaded. */
  readonly hasAnyProfile: boolean | undefined;
}

interface Redirection {
  readonly to: string;
  /** The link of a profile that the user is asked to add once `to` is shown. */
  readonly profileLink?: string;
  /** A command of the home-screen widget, which runs once `to` is shown. */
  readonly widgetCommand?: string;
}

const linkScheme = /^(?:korvane|v2ray|v2rayn|v2rayng|clash|clashmeta|sing-box):/i;

/**
 * Returns the redirection for a location or a deep link, or null if none is needed. Nothing gets past the intro and the
 * login, and a link never leads out of the app.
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

/** Splits a link. `place` starts with exactly one slash, because a path with two would lead to another site. */
function readLink(link: string) {
  const [, scheme = "", host = "", place = ""] = /^(?:([\w+.-]+):)?(?:\/\/([^/?#]*))?([^#]*)/.exec(link) ?? [];
  return { scheme: scheme.toLowerCase(), host: host.toLowerCase(), place: `/${place.replace(/^[/\\]+/, "")}` };
}
