import type { AppLocale } from "../../../core/localization/app_locale.ts";
import type { Region } from "../../../core/localization/region.ts";

/** What of a configuration is encrypted for good: nothing, the values that matter, or all of it. */
export type ShareLock = "none" | "fields" | "whole";

/** What the receiver needs besides the app. */
export type OpenLock = "none" | "device" | "password";

export const disguises = ["letters", "mini", "compact", "sentence", "stealth", "zwc", "compressed"] as const;
export type Disguise = (typeof disguises)[number];

export const disguiseLangs = ["en", "fa", "ru", "zh"] as const;
export type DisguiseLang = (typeof disguiseLangs)[number];

/** Ordinary texts in which a disguise hides, or around its code; empty ones leave that to the core. */
export type Carriers = Readonly<Record<"zwc" | "stealth" | "mini.before" | "mini.after", string>>;

/** How a text is shared. */
export interface StealthOptions {
  readonly lock: ShareLock;
  readonly lockPassword: string;
  readonly method: Disguise | undefined;
  readonly lang: DisguiseLang;
  readonly carriers: Carriers;
  readonly opening: OpenLock;
  readonly deviceId: string;
  readonly openPassword: string;
}

export function openSecret({ opening, deviceId, openPassword }: StealthOptions): string {
  if (opening === "none") return "";
  return opening === "device" ? deviceId.trim() : openPassword;
}

/** What people around the user write. */
export function defaultDisguiseLang(locale: AppLocale, region: Region): DisguiseLang {
  if (locale === "fa" || locale === "ru") return locale;
  if (locale === "zhCn" || locale === "zhTw" || region === "cn") return "zh";
  if (region === "ir") return "fa";
  return region === "ru" ? "ru" : "en";
}
