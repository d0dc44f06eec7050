import { isIp } from "./ip_address.ts";
import { ipBytes, ipText } from "./ip_bytes.ts";

/** Whether an address belongs to this device, to its link or to a private network. */
export function isLocalNetwork(address: string): boolean {
  const [ip = ""] = address.split("%"); // before the name of a network interface
  return isIp(ip) && local.test(ipText(ipBytes(ip)));
}

const local = /^(?:(?:10|127|169\.254|172\.(?:1[6-9]|2\d|3[01])|192\.168)\.|::1$|f[cd]\w\w:|fe[89ab]\w:)/;
