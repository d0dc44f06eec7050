import { decodeBase64Bytes, decodeTextBytes } from "../../../core/utils/text/decode_text.ts";

// Subscriptions may hold thousands of proxies. As bytes they take a phone a fraction of the time that a text takes.

/** Subscriptions come as text or as Base64 of it. */
export async function plainContent(given: Uint8Array): Promise<Uint8Array> {
  if (/[^\w+/=\s-]/.test(startOf(given))) return given;
  const text = decodeTextBytes(given);
  await new Promise((resolve) => setTimeout(resolve)); // the user may be waiting for an answer
  return decodeBase64Bytes(text) ?? given;
}

/** As much as it takes to tell what a content is. */
export function startOf(content: Uint8Array): string {
  return decodeTextBytes(content.subarray(0, 65_536));
}

/** Whether a line begins with "http". */
export function hasWebAddress(content: Uint8Array): boolean {
  if (startOf(content).trimStart().startsWith("http")) return true;
  for (let line = content.indexOf(10) + 1; line > 0; line = content.indexOf(10, line) + 1) {
    if (http.every((byte, i) => content[line + i] === byte)) return true;
  }
  return false;
}

const http = [...new TextEncoder().encode("http")];
