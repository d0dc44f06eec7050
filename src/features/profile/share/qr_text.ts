/** A code with more is hard to scan. */
const mostBytes = 650;

/** Indented JSON that is longer doesn't fit without its white space either. */
const mostIndented = 10_000;

/** The text if it fits into a QR code, else the shortest of the others that do. */
export function qrTextOf(text: string, others: readonly string[]): string | undefined {
  const compact = compactJson(text);
  if (fits(compact)) return compact;
  const byLength = (a: string, b: string) => bytesOf(a) - bytesOf(b);
  return others.map(compactJson).filter(fits).sort(byLength)[0];
}

export function isJsonText(text: string): boolean {
  try {
    JSON.parse(text);
    return true;
  } catch {
    return false;
  }
}

/** Without white space; unlike `JSON`, it leaves every digit of a number. */
function compactJson(text: string): string {
  if (text.length > mostIndented || !isJsonText(text)) return text;
  return text.replace(/("(?:[^"\\]|\\.)*")|\s+/g, "$1");
}

const fits = (text: string) => text.length <= mostBytes && bytesOf(text) <= mostBytes;

const bytesOf = (text: string) => new TextEncoder().encode(text).length;
