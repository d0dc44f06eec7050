import type { ProfileProxy } from "../../profile/model/profile_proxy.ts";

export type Tally = readonly (readonly [name: string, count: number])[];

/** How often each value comes, the most frequent first; those in `listed` also when they never come. */
export function tallyOf(values: Iterable<string>, listed: Iterable<string> = []): Tally {
  const counts = new Map(Array.from(listed, (value) => [value, 0]));
  for (const value of values) counts.set(value, (counts.get(value) ?? 0) + 1);
  return [...counts].sort(([a, countOfA], [b, countOfB]) => countOfB - countOfA || (a < b ? -1 : 1));
}

/** The protocols and transports that a profile's proxies use. */
export const kindsOf = (
  proxies: readonly ProfileProxy[],
): { readonly protocols: Tally; readonly transports: Tally } => ({
  protocols: tallyOf(proxies.flatMap(({ type }) => type || [])),
  transports: tallyOf(proxies.flatMap(({ transport }) => transport || [])),
});

/** How many proxies are of the chosen kinds. The core ignores a choice that none matches, and so all count then. */
export function countOfKinds(
  proxies: readonly ProfileProxy[],
  protocols: readonly string[],
  transports: readonly string[],
): number {
  const isChosen = (chosen: readonly string[]) => {
    const names = new Set(chosen.map((name) => name.toLowerCase()));
    return (name = "") => names.size === 0 || names.has(name);
  };
  const [hasProtocol, hasTransport] = [isChosen(protocols), isChosen(transports)];
  const matching = proxies.filter(({ type, transport }) => hasProtocol(type.toLowerCase()) && hasTransport(transport));
  return matching.length || proxies.length;
}
