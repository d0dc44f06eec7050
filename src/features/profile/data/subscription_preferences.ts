import { PreferencesEntry } from "../../../core/preferences/preferences_entry.ts";
import { PreferencesNotifier } from "../../../core/preferences/preferences_notifier.ts";
import { sharedPreferencesProvider } from "../../../core/preferences/shared_preferences.ts";
import { requireValue } from "../../../core/state/async_value.ts";
import type { Ref } from "../../../core/state/ref.ts";
import { secureRandomBelow } from "../../../core/utils/secure_random.ts";

const { create } = PreferencesNotifier;

/** Other apps that providers know, for those that answer only to them. */
const knownUserAgents = [
  "mihomo/1.19.12",
  "clash-verge/v2.3.1",
  "ClashMetaForAndroid/2.11.13",
  "sing-box 1.12.0",
  "SFA/1.12.0 (sing-box 1.12.0)",
  "Xray/25.6.8",
  "v2rayNG/1.10.16",
  "v2rayN/7.13.2",
  "Happ/3.6.0",
  "Streisand/1.6.48",
  "Shadowrocket/2070",
];

const hwidKey = "subscription_hwid";

const isValidHwid = (text: string) => /^[\x21-\x7e]{1,256}$/.test(text);
const isValidUserAgent = (text: string) => /^[\x20-\x7e]{0,256}$/.test(text);

/** What subscription servers learn about the app and the device. */
export const SubscriptionPreferences = {
  /** Made once, on first use. */
  hwid: create(hwidKey, "", { validator: isValidHwid, defaultValueFunction: makeHwid }),
  /** Each server gets an id of its own, so that no two can tell that it's the same device. */
  uniqueHwid: create("subscription_unique_hwid", true),
  sendHwid: create("subscription_send_hwid", true),
  /** Empty for the app's own. */
  userAgent: create("subscription_user_agent", "", { validator: isValidUserAgent, possibleValues: knownUserAgents }),
};

const alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";

const newHwid = () => Array.from({ length: 24 }, () => alphabet.charAt(secureRandomBelow(alphabet.length))).join("");

function makeHwid(ref: Ref): string {
  const hwid = newHwid();
  void new PreferencesEntry(hwidKey, "", { isQuiet: true }).write(
    ref.watch(sharedPreferencesProvider, requireValue),
    hwid,
  );
  return hwid;
}
