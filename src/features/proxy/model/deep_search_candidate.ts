import type { OutboundGroupList, OutboundInfo } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import type { ChainStatus } from "../../../singbox/model/chain_status.ts";
import { isValidDelay } from "./outbound_info_card.ts";

/** The outbound that gave up its search for a way through, if that leaves the user without a connection. */
export function deepSearchCandidate(
  { items, chainHop }: OutboundGroupList,
  chain: ChainStatus,
): OutboundInfo | undefined {
  if (chain === "unblocker" && chainHop?.deepSearchAvailable) return chainHop; // all others go through it
  const groups = [...items.map((group) => group.items), chainHop ? [chainHop] : []];
  if (groups.some((outbounds) => outbounds.some(({ urlTestDelay }) => isValidDelay(urlTestDelay)))) return undefined;
  return groups.flat().find(({ deepSearchAvailable }) => deepSearchAvailable);
}
