/** What an SMS writes in 7 bits; the characters of the second set take twice that. */
const plain = /^[@£$¥èéùìòÇ\nØø\rÅåΔ_ΦΓΛΩΠΨΣΘΞÆæßÉ !"#¤%&'()*+,\-./\d:;<=>?¡A-ZÄÖÑÜ§¿a-zäöñüà\f^{}\\[~\]|€]*$/;
const escaped = /[\f^{}\\[~\]|€]/g;

/** In how many SMS a text goes out. */
export function smsParts(text: string): number {
  const isPlain = plain.test(text);
  const length = text.length + (isPlain ? (text.match(escaped)?.length ?? 0) : 0);
  const [alone, joined] = isPlain ? [160, 153] : [70, 67];
  return length <= alone ? 1 : Math.ceil(length / joined);
}
