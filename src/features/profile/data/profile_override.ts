import type { JsonObject, JsonValue } from "@bufbuild/protobuf";
import { parseUrl } from "../../../core/utils/addresses/parse_url.ts";
import { OptionalRange } from "../../../core/utils/optional_range.ts";
import type { ProfileEntity, ProfileHeaders } from "../model/profile_entity.ts";
import { headerText } from "./subscription_headers.ts";

/** The options that a profile asks the core for, by its subscription's headers and the user's choices, as JSON. */
export function profileOverride({
  populatedHeaders,
  userOverride,
}: Pick<ProfileEntity, "populatedHeaders" | "userOverride">): string {
  const header = (name: string) => headerText(populatedHeaders, name);
  const own = userOverride ?? {};
  const mode = extraSecurityOf({ populatedHeaders, userOverride });
  const options: Record<string, JsonValue | readonly string[] | null | undefined> = {
    "ipinfo-url": httpAddress(header("ipinfo-url")) && header("ipinfo-url"),
    "chain-status": mode && "extra_security",
    "extra-security": mode && { mode },
    "tls-tricks": own.enableFragment ? { "enable-fragment": true } : fragmentTricks(header("fragment")),
    "block-quic": isBlockQuicOff(header("block-quic")) ? false : null,
    "connection-test-url": httpAddress(header("connection-test-url")),
    "keep-top": keepTopOf({ populatedHeaders, userOverride }),
    "keep-top-quick": own.keepTopQuick === false ? null : true,
    "keep-top-first-found": own.keepTopFirstFound || null,
    "keep-top-countries": own.keepTopCountries,
    "keep-top-protocols": own.keepTopProtocols,
    "keep-top-transports": own.keepTopTransports,
    "keep-top-pinned": own.keepTopPinned,
    "keep-tags": own.keepTags,
  };
  const asked = Object.entries(options).filter(([, value]) => value != null && !isEmptyList(value));
  return JSON.stringify(Object.fromEntries(asked));
}

/** The engine of the hop that a profile asks for, by the core's name; none when it asks for no hop. */
export const extraSecurityOf = ({
  populatedHeaders,
  userOverride,
}: Pick<ProfileEntity, "populatedHeaders" | "userOverride">) =>
  extraSecurityMode(userOverride?.extraSecurity ?? "") ??
  extraSecurityMode(headerText(populatedHeaders, "extra-security"));

/** How many of its best proxies a profile keeps awake; -1 stands for all, -2 for all that work. */
export const keepTopOf = ({
  populatedHeaders,
  userOverride,
}: Pick<ProfileEntity, "populatedHeaders" | "userOverride">) =>
  userOverride?.keepTop ?? keepTopHeader(populatedHeaders) ?? 5;

/** How many the subscription wants to be kept, if it says so. */
export function keepTopHeader(headers: ProfileHeaders | null): number | null {
  const text = headerText(headers, "keep-top");
  return /^(?:-1|\d{1,9})$/.test(text) ? Number(text) || null : null;
}

const isEmptyList = (value: unknown) => Array.isArray(value) && value.length === 0;

/** The engine of the extra hop, by the core's name. */
function extraSecurityMode(text: string): string | null {
  const mode = text.trim();
  if (mode === "warp" || mode === "warp_auto") return "warp_auto";
  return mode === "psiphon" ? mode : null;
}

/** "tlshello,10-20,5-10", or the size and the sleep first and anything after them. */
function fragmentTricks(text: string): JsonObject | null {
  const parts = text.split(",").map((part) => part.trim());
  if (parts.length < 3) return null;
  const [size = "", sleep = ""] = parts[0]?.toLowerCase() === "tlshello" ? parts.slice(1) : parts;
  if (!OptionalRange.tryParse(size) || !OptionalRange.tryParse(sleep)) return null;
  return { "enable-fragment": true, "fragment-size": size, "fragment-sleep": sleep };
}

const isBlockQuicOff = (text: string) => ["false", "0", "off"].includes(text.toLowerCase());

const httpAddress = (text: string) => (/^https?:\/\/\S+$/i.test(text) && parseUrl(text)?.href) || null;
