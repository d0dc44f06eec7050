import { secureRandomBelow } from "./secure_random.ts";

/** What a local proxy is told along with its secret; it knows no other user. */
export const proxyUser = "korvane";

/** No I, O, l, 0 and 1: secrets are read aloud and typed on TV remotes. */
const readable = "ABCDEFGHJKLMNPQRSTUVWXYZabcdefghijkmnopqrstuvwxyz23456789";

/** Such as "aB3d-Xk9m". */
export function generateProxySecret(length = 8): string {
  const characters = Array.from({ length }, () => readable.charAt(secureRandomBelow(readable.length)));
  return characters.join("").replace(/.{4}(?=.)/g, "$&-");
}
