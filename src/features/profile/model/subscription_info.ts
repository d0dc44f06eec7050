/** Traffic in bytes, and the end of the subscription. */
export interface SubscriptionInfo {
  readonly upload: number;
  readonly download: number;
  readonly total: number;
  readonly expire: Date;
}

export const SubscriptionInfo = {
  /** Stands for traffic without a limit: a little more than 1000 TiB. */
  unlimited: 1000 * 2 ** 40 + 1,
  /** Stands for a subscription without an end. */
  never: new Date(92_233_720_368_000),

  isExpired: (info: SubscriptionInfo): boolean => SubscriptionInfo.remaining(info) <= 0,

  /** Milliseconds; below 0 once it has ended. */
  remaining: ({ expire }: SubscriptionInfo): number => expire.getTime() - Date.now(),

  /** The used part of the traffic, from 0 to 1. */
  ratio: ({ upload, download, total }: SubscriptionInfo): number => Math.min(1, (upload + download) / total) || 0,
};
