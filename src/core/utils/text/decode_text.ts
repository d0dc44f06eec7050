import { base64Decode } from "@bufbuild/protobuf/wire";

/** UTF-8 from any source: without a byte-order mark, and with a sign in place of what is malformed. */
export function decodeTextBytes(bytes: Uint8Array): string {
  return new TextDecoder().decode(bytes);
}

/** Base64 in either alphabet, wrapped or not; none for anything else, such as lines that are each Base64. */
export function decodeBase64Bytes(text: string): Uint8Array | null {
  try {
    return /=\s*[^=\s]/.test(text) || isListOfEncodedLinks(text) ? null : base64Decode(text);
  } catch {
    return null;
  }
}

/** A line that needs no padding looks like a part of a wrapped text; only what it holds tells them apart. */
function isListOfEncodedLinks(text: string): boolean {
  const lines = text.match(/\S+/g) ?? [];
  const isLink = (line: string) => /^[a-z][\w+.-]*:\/\//i.test(decodeTextBytes(base64Decode(line)));
  return lines.length > 1 && lines.every(isLink);
}

/** Base64 of UTF-8; none for anything else. */
export function decodeBase64(text: string): string | null {
  const bytes = decodeBase64Bytes(text);
  try {
    return bytes && new TextDecoder("utf-8", { fatal: true }).decode(bytes);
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
