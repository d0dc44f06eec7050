const utf8 = new TextDecoder("utf-8", { fatal: true });

/** The text that is hidden in Base64 of either alphabet; none when it is no Base64 of a text. */
export function decodeBase64(text: string) {
  const code = text.trim();
  if (!/^[\w+/-]+=*$/.test(code)) return undefined;
  try {
    return utf8.decode(Buffer.from(code, "base64"));
  } catch {
    return undefined;
  }
}

/** Percent-decodes; a text that is not validly encoded stays as it is. */
export function decodePercent(text: string) {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
