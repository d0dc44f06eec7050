import { type OutboundInfo, Status } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { isValidDelay } from "./outbound_info_card.ts";
import { regionOf } from "./tag_labels.ts";

/** How many proxies of a group answered and how many didn't; the others are still to be tested. */
export function testedCounts(items: readonly OutboundInfo[]): { readonly failed: number; readonly answering: number } {
  const proxies = items.filter(({ isGroup }) => !isGroup);
  const answering = proxies.filter(({ urlTestDelay }) => isValidDelay(urlTestDelay)).length;
  const tested = proxies.filter(({ urlTestDelay, status }) => urlTestDelay > 0 || status === Status.FAILED).length;
  return { failed: tested - answering, answering };
}

/** How many sleeping proxies outside the chosen countries were faster than the fastest that runs. */
export function fasterOutsideRegions(items: readonly OutboundInfo[], countries: readonly string[]): number {
  if (countries.length === 0) return 0;
  const chosen = new Set(countries.map((code) => code.toUpperCase()));
  const running = items.filter(({ resting, isGroup }) => !resting && !isGroup);
  const best = running.reduce((least, item) => Math.min(least, lastDelay(item)), Number.POSITIVE_INFINITY);
  if (best === Number.POSITIVE_INFINITY) return 0;
  return items.filter((item) => {
    const region = regionOf(item.tag, item);
    return item.resting && region !== undefined && !chosen.has(region) && lastDelay(item) < best;
  }).length;
}

/** Infinite when none is known. */
const lastDelay = ({ urlTestDelay, sortDelay }: OutboundInfo) =>
  [urlTestDelay, sortDelay].find(isValidDelay) ?? Number.POSITIVE_INFINITY;
