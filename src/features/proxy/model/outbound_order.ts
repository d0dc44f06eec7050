import type { OutboundInfo } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { isValidDelay, knownDelay } from "./outbound_info_card.ts";

export const proxiesSorts = ["unsorted", "name", "delay", "usage", "upload", "download", "lastUse"] as const;
export type ProxiesSort = (typeof proxiesSorts)[number];

type Compare = (a: OutboundInfo, b: OutboundInfo) => number;

const comparisons: Readonly<Record<Exclude<ProxiesSort, "unsorted">, Compare>> = {
  name: (a, b) => (a.tag === b.tag ? 0 : a.tag < b.tag ? -1 : 1),
  delay: (a, b) => (a.sortDelay || Number.MAX_VALUE) - (b.sortDelay || Number.MAX_VALUE),
  usage: (a, b) => Number(b.upload + b.download - a.upload - a.download),
  upload: (a, b) => compareBySpeeds(a, b, { uploadFirst: true }),
  download: (a, b) => compareBySpeeds(a, b, { uploadFirst: false }),
  lastUse: (a, b) => Number(b.lastUse - a.lastUse),
};

/** Groups come first, unless the core's own order is wanted. */
export function sortOutbounds(outbounds: readonly OutboundInfo[], sort: ProxiesSort): OutboundInfo[] {
  if (sort === "unsorted") return [...outbounds];
  const groups = outbounds.filter(({ isGroup }) => isGroup);
  const proxies = outbounds.filter(({ isGroup }) => !isGroup);
  return groups.sort(comparisons[sort]).concat(proxies.sort(comparisons[sort]));
}

/** The fastest first; what was measured in this run counts more than what is known from before. */
export function compareBySpeeds(a: OutboundInfo, b: OutboundInfo, { uploadFirst }: { uploadFirst: boolean }): number {
  const byUpload = rank(b.uploadSpeed, b.uploadSpeedCached) - rank(a.uploadSpeed, a.uploadSpeedCached);
  const byDownload = rank(b.downloadSpeed, b.downloadSpeedCached) - rank(a.downloadSpeed, a.downloadSpeedCached);
  return (uploadFirst ? byUpload || byDownload : byDownload || byUpload) || delayOrLast(a) - delayOrLast(b);
}

function rank(speed: bigint, isCached: boolean): number {
  const bytesPerSecond = Math.max(0, Number(speed));
  return isCached || bytesPerSecond === 0 ? bytesPerSecond : bytesPerSecond + 2 ** 50; // above all that are cached
}

const delayOrLast = ({ urlTestDelay }: OutboundInfo) => (isValidDelay(urlTestDelay) ? urlTestDelay : Number.MAX_VALUE);

/** The tags of the fastest by their delay, which may be known from before; those without one are left out. */
export function fastestProxies(outbounds: readonly OutboundInfo[], count: number): readonly string[] {
  return outbounds
    .filter(knownDelay)
    .toSorted((a, b) => knownDelay(a) - knownDelay(b))
    .slice(0, count)
    .map(({ tag }) => tag);
}
