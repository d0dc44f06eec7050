/** Compares the numbers that both begin with, so "1.10" is newer than "1.9.2". A text without them is never newer. */
export function isNewerVersion(version: string, than: string): boolean {
  const [own, other] = [numbersOf(version), numbersOf(than)];
  const differences = own.map((number, index) => number - (other[index] ?? 0));
  return (differences.find((difference) => difference !== 0) ?? 0) > 0;
}

const numbersOf = (version: string) => /^\d+(\.\d+)*/.exec(version)?.[0].split(".").map(Number) ?? [];
