/** The outside services that the leak test asks; a build can name others, which have to answer alike. */
export const testServices = {
  /** Tells about the caller's address and any other. */
  geoServiceBase: import.meta.env.VITE_GEO_SERVICE ?? "https://address-info.example",
  /** Sees over which version of IP it is asked, and which DNS servers ask for the names under its domain. */
  addressLeakDomain: import.meta.env.VITE_ADDRESS_LEAK_DOMAIN ?? "address-leak.example",
  /** Sees which DNS servers ask for the names under its domain. */
  dnsLeakDomain: import.meta.env.VITE_DNS_LEAK_DOMAIN ?? "dns-leak.example",
  /** A public resolver that answers over HTTPS, in JSON. */
  jsonDnsBase: import.meta.env.VITE_JSON_DNS ?? "https://dns.google",
  /** A public resolver's IPv4 address. */
  probeResolver: import.meta.env.VITE_PROBE_RESOLVER ?? "8.8.8.8",
  /** The page names their operators. The IPv6 addresses serve where the names lead to none. */
  stunServers: [
    { host: "stun.l.google.com", port: 19302, ipv6: "2001:4860:4864:5:8000::1" },
    { host: "stun.cloudflare.com", port: 3478, ipv6: "2606:4700:49::" },
  ],
};

/** The third parties as the page names them to the user. */
export const serviceDomains = {
  addressLeak: testServices.addressLeakDomain,
  dnsLeak: testServices.dnsLeakDomain,
  addressInfo: new URL(testServices.geoServiceBase).hostname,
};
