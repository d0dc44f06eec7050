import { parseUrl } from "./parse_url.ts";

/** The host of an address with any scheme or none, or null if it has no valid one. */
export function addressHost(address: string): string | null {
  // The oldest WebViews find a host only behind a scheme that they know.
  const url = parseUrl(address.replace(/^(?:[a-z][a-z\d+.-]*:\/\/)?/i, "http://"));
  // WebViews don't refuse a blank in a host, but escape it.
  return url && !url.hostname.includes("%") ? url.hostname.replace(/^\[|\]$/g, "") : null;
}
