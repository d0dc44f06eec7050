/*
 * Defines the choices for IPv6 with their snake-case names and the texts that present and describe
 * them.
 */
import type { Translations } from "../../core/localization/translations.ts";

export type IPv6Mode = "ipv4Only" | "preferIPv4" | "preferIPv6";

/**
 * The translations write "Ipv4" where the modes write "IPv4": preferIPv4 leads to preferIpv4 and
 * preferIpv4Description.
 */
const textKeys = { ipv4Only: "ipv4Only", preferIPv4: "preferIpv4", preferIPv6: "preferIpv6" } as const;

export const IPv6Mode = {
  names: { ipv4Only: "ipv4_only", preferIPv4: "prefer_ipv4", preferIPv6: "prefer_ipv6" } as const,

  present: (mode: IPv6Mode, t: Translations): string => t.pages.settings.routing.ipv6Modes[textKeys[mode]],
  describe: (mode: IPv6Mode, t: Translations): string =>
    t.pages.settings.routing.ipv6Modes[`${textKeys[mode]}Description`],
};
