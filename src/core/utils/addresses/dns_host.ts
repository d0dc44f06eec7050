/** The host of a DNS server such as "udp://8.8.8.8" or "8.8.8.8"; none for a setting that names no server. */
export function dnsHost(text: string): string | null {
  const address = text.trim();
  if (address === "" || address === "local" || address === "fakeip") return null;
  try {
    const { protocol, hostname } = new URL(address.includes("://") ? address : `udp://${address}`);
    if (protocol === "dhcp:" || protocol === "rcode:") return null;
    return hostname.replace(/^\[|\]$/g, "") || null;
  } catch {
    return null;
  }
}
