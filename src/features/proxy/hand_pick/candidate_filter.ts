import { create } from "@bufbuild/protobuf";
import { OutboundInfoSchema } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { knownDelay } from "../model/outbound_info_card.ts";
import { compareBySpeeds } from "../model/outbound_order.ts";
import { type Tally, tallyOf } from "../model/proxy_kinds.ts";
import type { Candidate } from "./candidate.ts";

const facets = ["region", "protocol", "transport", "status"] as const;
export type Facet = (typeof facets)[number];

/** The values that are let through; all of them where none is chosen. */
export type FacetFilter = Readonly<Record<Facet, ReadonlySet<string>>>;

export const candidateSorts = ["profile", "ping", "download", "upload"] as const;
export type CandidateSort = (typeof candidateSorts)[number];

export function search(candidates: readonly Candidate[], text: string): readonly Candidate[] {
  const query = text.trim().toLowerCase();
  return query === "" ? candidates : candidates.filter(({ tag }) => tag.toLowerCase().includes(query));
}

/** Those that pass the filter, whatever it says of the skipped facet. */
export function passing(candidates: readonly Candidate[], filter: FacetFilter, skip?: Facet): readonly Candidate[] {
  const active = facets.filter((facet) => facet !== skip && filter[facet].size > 0);
  return candidates.filter((candidate) => active.every((facet) => filter[facet].has(candidate[facet] ?? "")));
}

/** How many would be shown by each value, were it the only one that is chosen of its facet. */
export function talliesOf(candidates: readonly Candidate[], filter: FacetFilter): Readonly<Record<Facet, Tally>> {
  const tally = (facet: Facet) =>
    tallyOf(
      passing(candidates, filter, facet).flatMap((candidate) => candidate[facet] ?? []),
      filter[facet],
    );
  return {
    region: tally("region"),
    protocol: tally("protocol"),
    transport: tally("transport"),
    status: tally("status"),
  };
}

const unknown = create(OutboundInfoSchema);

/** The profile's order stays among equals. */
export function sortCandidates(candidates: readonly Candidate[], sort: CandidateSort): readonly Candidate[] {
  if (sort === "profile") return candidates;
  const delay = ({ info = unknown }: Candidate) => knownDelay(info) || Number.MAX_VALUE;
  return candidates.toSorted((a, b) =>
    sort === "ping"
      ? delay(a) - delay(b)
      : compareBySpeeds(a.info ?? unknown, b.info ?? unknown, { uploadFirst: sort === "upload" }),
  );
}
