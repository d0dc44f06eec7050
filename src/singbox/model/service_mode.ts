/*
 * Defines the service modes with a long and a short text for each. The names differ from the modes
 * in places: tun is "vpn" and systemProxy is "system-proxy".
 */
import type { Translations } from "../../core/localization/translations.ts";

export type ServiceMode = "proxy" | "systemProxy" | "tun" | "router";

/** How the core takes in the device's traffic. */
export const ServiceMode = {
  names: { proxy: "proxy", systemProxy: "system-proxy", tun: "vpn", router: "router" } as const,

  /** What Android offers. */
  choices: ["proxy", "tun"] as readonly ServiceMode[],

  present: (mode: ServiceMode, t: Translations): string => t.pages.settings.inbound.serviceModes[mode],
  presentShort: (mode: ServiceMode, t: Translations): string => t.pages.settings.inbound.shortServiceModes[mode],
};
