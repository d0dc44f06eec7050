import { base64Decode } from "@bufbuild/protobuf/wire";

/** UTF-8 from any source: without a byte-order mark, and with a sign in place of what is malformed. */
export function decodeTextBytes(bytes: Uint8Array): string {
  return new TextDecoder().decode(bytes);
}

/** Base64 of UTF-8, in either alphabet, wrapped or not; none for anything else. */
export function decodeBase64(text: string): string | null {
  try {
    return new TextDecoder("utf-8", { fatal: true }).decode(base64Decode(text));
  } catch {
    return null;
  }
}

/** Subscriptions come as text or as Base64 of it; what is not Base64 of UTF-8 comes back unchanged. */
export function safeDecodeBase64(text: string): string {
  return decodeBase64(text) ?? text;
}

/** None for malformed escapes. */
export function decodePercent(text: string): string | null {
  try {
    return decodeURIComponent(text);
  } catch {
    return null;
  }
}
