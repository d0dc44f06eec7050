import { isIpv6 } from "./ip_address.ts";

/** The 4 or 16 bytes of a valid address. */
export function ipBytes(ip: string): readonly number[] {
  if (!ip.includes(":")) return ip.split(".").map(Number);
  const [head = "", tail] = new URL(`http://[${ip}]`).hostname.slice(1, -1).split("::");
  const groups = (part = "") => part.split(":").filter(Boolean);
  const [before, after] = [groups(head), groups(tail)];
  const zeros = Array<string>(8 - before.length - after.length).fill("0");
  return [...before, ...zeros, ...after].map((group) => Number.parseInt(group, 16)).flatMap((n) => [n >> 8, n & 0xff]);
}

/** In the shortest form, in which services write addresses too; an IPv4 address that IPv6 wraps stays one. */
export function ipText(bytes: ArrayLike<number>): string {
  const all = Array.from(bytes);
  if (all.length === 4) return all.join(".");
  if (all.slice(0, 12).join() === "0,0,0,0,0,0,0,0,0,0,255,255") return ipText(all.slice(12));
  const groups = Array.from({ length: 8 }, (_, i) => ((all[2 * i] ?? 0) * 256 + (all[2 * i + 1] ?? 0)).toString(16));
  return new URL(`http://[${groups.join(":")}]`).hostname.slice(1, -1);
}

/** An address can be written in several ways. */
export const isSameIp = (a: string, b: string): boolean => plain(a) === plain(b);

const plain = (ip: string) => (isIpv6(ip) ? ipText(ipBytes(ip)) : ip);
