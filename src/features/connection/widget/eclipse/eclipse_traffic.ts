import type { SystemInfo } from "../../../../korvanecore/generated/kcore/lifecycle_pb.ts";

/** How strong the traffic's lights shine, each from 0 to 1. */
export interface EclipseTraffic {
  readonly download: number;
  readonly upload: number;
}

/** Bytes per second and the level that they reach; between two points it rises by the logarithm. */
const points = [
  [200, 0.2],
  [500, 0.5],
  [1024, 0.65],
  [10_240, 0.8],
  [102_400, 1],
] as const;

export const EclipseTraffic = {
  of: (stats: SystemInfo | undefined): EclipseTraffic => ({
    download: EclipseTraffic.level(stats?.downlink ?? 0),
    upload: EclipseTraffic.level(stats?.uplink ?? 0),
  }),

  /** Lights that stand still are not drawn again for every byte. */
  stepped: ({ download, upload }: EclipseTraffic): EclipseTraffic => ({
    download: Math.round(download * 4) / 4,
    upload: Math.round(upload * 4) / 4,
  }),

  /** A trickle can be seen, and a flood does not outshine the page. */
  level(bytesPerSecond: bigint | number): number {
    const speed = Number(bytesPerSecond);
    let [lastSpeed, lastLevel]: readonly [number, number] = points[0];
    if (speed <= lastSpeed) return Math.max(0, (speed / lastSpeed) * lastLevel);
    for (const [nextSpeed, nextLevel] of points) {
      if (speed <= nextSpeed) {
        const way = Math.log(speed / lastSpeed) / Math.log(nextSpeed / lastSpeed);
        return lastLevel + way * (nextLevel - lastLevel);
      }
      [lastSpeed, lastLevel] = [nextSpeed, nextLevel];
    }
    return 1;
  },
};
