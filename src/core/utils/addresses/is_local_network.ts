import { isIpv4, isIpv6 } from "./ip_address.ts";

/** Whether an address belongs to this device, to its link or to a private network. */
export function isLocalNetwork(address: string): boolean {
  if (isIpv4(address)) return /^(10|127|169\.254|172\.(1[6-9]|2\d|3[01])|192\.168)\./.test(address);
  const [ipv6 = ""] = address.split("%"); // before the name of a network interface
  if (!isIpv6(ipv6)) return false;
  const { hostname } = new URL(`http://[${ipv6}]`); // in its one shortest form
  const mapped = /^\[::ffff:([\da-f]+):([\da-f]+)\]$/.exec(hostname);
  if (!mapped) return /^\[(::1\]|f[cd]..:|fe[89ab].:)/.test(hostname);
  const bytes = mapped.slice(1).flatMap((half) => [Number.parseInt(half, 16) >> 8, Number.parseInt(half, 16) & 255]);
  return isLocalNetwork(bytes.join("."));
}
