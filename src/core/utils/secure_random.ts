/** A whole number from 0 to n - 1, each as likely; every identifier, token and secret is drawn with it. */
export function secureRandomBelow(n: number): number {
  const range = 2 ** 53;
  const fair = range - (range % n);
  let drawn: number;
  do {
    const [bits = 0n] = crypto.getRandomValues(new BigUint64Array(1));
    drawn = Number(bits >> 11n);
  } while (drawn >= fair);
  return drawn % n;
}
