import type { Translations } from "../localization/translations.ts";

/** Whether only the listed apps go through the VPN, or all others. */
export const appProxyModes = ["include", "exclude"] as const;

export type AppProxyMode = (typeof appProxyModes)[number];

const textKeys = { include: "proxy", exclude: "bypass" } as const;

export const AppProxyMode = {
  present: (mode: AppProxyMode, t: Translations): string =>
    t.pages.settings.routing.appBasedRouting.modes[textKeys[mode]],
  listTitle: (mode: AppProxyMode, t: Translations): string =>
    t.pages.settings.routing.appBasedRouting.listTitle[textKeys[mode]],
};
