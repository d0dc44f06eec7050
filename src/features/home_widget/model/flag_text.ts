const flagStart = /^\p{Regional_Indicator}/u;

/** A country's flag as text; none where the name shows one already. */
export function flagText(countryCode: string, name = ""): string | undefined {
  if (!/^[a-z]{2}$/i.test(countryCode) || flagStart.test(name)) return undefined;
  return String.fromCodePoint(...[...countryCode.toUpperCase()].map((letter) => letter.charCodeAt(0) + 127_397));
}
