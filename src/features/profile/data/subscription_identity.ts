import { appInfoProvider } from "../../../core/model/app_info_provider.ts";
import type { Headers } from "../../../core/platform/network.ts";
import { requireValue } from "../../../core/state/async_value.ts";
import { provider } from "../../../core/state/provider.ts";
import { parseUrl } from "../../../core/utils/addresses/parse_url.ts";
import { SubscriptionPreferences } from "./subscription_preferences.ts";

/** What a subscription server is told about who asks. */
interface SubscriptionIdentity {
  readonly userAgent: string;
  /** None when the user doesn't want to send one. */
  readonly hwid: string | null;
  /** Each host gets an id of its own, made from the device's. */
  readonly perHost: boolean;
}

export const subscriptionIdentityProvider = provider((ref): SubscriptionIdentity => {
  const userAgent = ref.watch(SubscriptionPreferences.userAgent).trim();
  return {
    userAgent: userAgent || ref.watch(appInfoProvider, requireValue).userAgent,
    hwid: ref.watch(SubscriptionPreferences.sendHwid) ? ref.watch(SubscriptionPreferences.hwid) : null,
    perHost: ref.watch(SubscriptionPreferences.uniqueHwid),
  };
});

/** The request headers for a download of the link. */
export async function headersFor({ hwid, perHost }: SubscriptionIdentity, link: string): Promise<Headers> {
  if (hwid === null) return [];
  return [["x-hwid", perHost ? await hwidForHost(hwid, hostOf(link)) : hwid]];
}

/** Empty for what is no link. */
export const hostOf = (link: string) => parseUrl(link.trim())?.hostname ?? "";

async function hwidForHost(hwid: string, host: string): Promise<string> {
  const bytes = (text: string) => new TextEncoder().encode(text);
  const key = await crypto.subtle.importKey("raw", bytes(hwid), { name: "HMAC", hash: "SHA-256" }, false, ["sign"]);
  const digest = new Uint8Array(await crypto.subtle.sign("HMAC", key, bytes(host.toLowerCase())));
  return Array.from(digest.subarray(0, 16), (byte) => byte.toString(16).padStart(2, "0")).join("");
}
