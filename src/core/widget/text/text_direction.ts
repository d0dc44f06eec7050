const rtlLetter = /[\p{Script=Arabic}\p{Script=Hebrew}\p{Script=Syriac}\p{Script=Thaana}\p{Script=Nko}]/u;

/** Which way a text of mixed languages reads; undefined where it doesn't say. */
export function textDirection(text: string): "ltr" | "rtl" | undefined {
  if (text === "") return undefined;
  const letters = text.split(/\s+/).flatMap((word) => word.match(/\p{L}/u) ?? []);
  const rtlWords = letters.filter((first) => rtlLetter.test(first)).length;
  return rtlWords > 0.4 * letters.length ? "rtl" : "ltr";
}
