/** The first `length` UTF-16 units, but never half a character. */
export function cutText(text: string, length: number): string {
  const cut = text.slice(0, length);
  const last = cut.charCodeAt(cut.length - 1);
  return last >= 0xd800 && last <= 0xdbff ? cut.slice(0, -1) : cut;
}

/** The text, or as much of its beginning and an end that shows the cut. */
export const shorten = (text: string, length: number, end = "…"): string =>
  text.length > length ? cutText(text, length) + end : text;
