import { parseUrl } from "./parse_url.ts";

/** The host of a DNS server such as "udp://8.8.8.8" or "8.8.8.8"; none for a setting that names no server. */
export function dnsHost(text: string): string | null {
  const address = text.trim();
  if (address === "local" || address === "fakeip" || /^(?:dhcp|rcode):\/\//i.test(address)) return null;
  // The oldest WebViews find a host only behind a scheme that they know.
  const url = parseUrl(address.replace(/^(?:[a-z][a-z\d+.-]*:\/\/)?/i, "http://"));
  return url?.hostname.replace(/^\[|\]$/g, "") ?? null;
}
