import { parseUrl } from "./parse_url.ts";

const byte = "(?:25[0-5]|2[0-4]\\d|1\\d\\d|[1-9]?\\d)";
const ipv4 = new RegExp(`^${byte}(?:\\.${byte}){3}$`);

export function isIpv4(text: string): boolean {
  return ipv4.test(text);
}

export function isIpv6(text: string): boolean {
  return /^[\da-f:.]+$/i.test(text) && parseUrl(`http://[${text}]`) !== null;
}

export const isIp = (text: string): boolean => isIpv4(text) || isIpv6(text);
