import { addressHost } from "./address_host.ts";

/** The host of a DNS server such as "udp://8.8.8.8" or "8.8.8.8"; none for a setting that names no server. */
export function dnsHost(text: string): string | null {
  const address = text.trim();
  return address === "local" || address === "fakeip" || /^(?:dhcp|rcode):\/\//i.test(address)
    ? null
    : addressHost(address);
}
