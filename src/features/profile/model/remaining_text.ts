/*
 * Turns the end and the traffic of a subscription into one translated text and a flag, checking
 * the end before the traffic.
 */
import type { Translations } from "../../../core/localization/translations.ts";
import { SubscriptionInfo } from "./subscription_info.ts";

const day = 24 * 3600 * 1000;

/** What runs out first is what the user hears of. */
export function remainingText({ components }: Translations, subInfo: SubscriptionInfo) {
  const texts = components.subscriptionInfo;
  if (SubscriptionInfo.isExpired(subInfo)) return { text: texts.expired, isOver: true };
  if (SubscriptionInfo.ratio(subInfo) === 1) return { text: texts.noTraffic, isOver: true };
  // Part days are cut off: 36 hours left give 1, the last 24 hours 0.
  const days = Math.trunc(SubscriptionInfo.remaining(subInfo) / day);
  return { text: days > 365 ? texts.remainingUnlimited : texts.remainingDuration({ days }), isOver: false };
}
