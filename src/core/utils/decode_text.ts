/** UTF-8 from any source: without a byte-order mark, and with a sign in place of what is malformed. */
export function decodeTextBytes(bytes: Uint8Array): string {
  return new TextDecoder().decode(bytes);
}

/** Subscriptions come as text or as Base64 of it; what is not Base64 of UTF-8 comes back unchanged. */
export function safeDecodeBase64(text: string): string {
  const base64 = text.replace(/\s/g, "").replace(/-/g, "+").replace(/_/g, "/");
  try {
    const binary = atob(base64.replace(/={1,2}$/, ""));
    return new TextDecoder("utf-8", { fatal: true }).decode(Uint8Array.from(binary, (char) => char.charCodeAt(0)));
  } catch {
    return text;
  }
}
