import { expect, it, vi } from "vitest";
import { dnsHost } from "./dns_host.ts";

it.each([
  ["8.8.8.8", "8.8.8.8"],
  [" https://dns.example/dns-query ", "dns.example"],
  ["udp://[2001:db8::1]:53", "2001:db8::1"],
  ["local", null],
  ["dhcp://auto", null],
  ["rcode://success", null],
  ["two words", null],
  ["https://", null],
])("the DNS server %s has the host %s", (text, host) => expect(dnsHost(text)).toBe(host));

it("takes no words where the browser escapes their blanks", () => {
  vi.stubGlobal("URL", function url() {
    return { hostname: "two%20words" };
  });
  const host = dnsHost("two words");
  vi.unstubAllGlobals();
  expect(host).toBeNull();
});
