import type { AddressKind, ClassifiedAddress } from "./address_kind.ts";

interface ResolverGroup {
  readonly first: ClassifiedAddress;
  readonly count: number;
}

const worstFirst: readonly AddressKind[] = ["yours", "yourCountry", "other", "proxy", "publicDns", "configuredDns"];

/** The servers of one operator in one country are one entry; who gives the user away comes first. */
export function groupResolvers(resolvers: readonly ClassifiedAddress[]): readonly ResolverGroup[] {
  const groups = new Map<string, ResolverGroup>();
  for (const resolver of resolvers) {
    const { geo, kind } = resolver;
    const key = geo.asn === 0 ? geo.ip : `${geo.asn}/${geo.country}/${kind}`;
    const group = groups.get(key);
    groups.set(key, { first: group?.first ?? resolver, count: (group?.count ?? 0) + 1 });
  }
  const rank = ({ first }: ResolverGroup) => worstFirst.indexOf(first.kind);
  return [...groups.values()].sort((a, b) => rank(a) - rank(b));
}
