import type { AppLocale } from "./app_locale.ts";
import type { Translations } from "./translations.ts";

/** Where the user lives, as far as it matters: each has rule sets and app lists of its own. */
export const regions = ["ir", "cn", "ru", "af", "id", "tr", "br", "other"] as const;

export type Region = (typeof regions)[number];

export interface RegionLocale {
  readonly region: Region;
  readonly locale: AppLocale;
}

/** "Iran", where the catalogue's own name for lists is "Iran (ir)". */
export function presentRegionName(region: Region, t: Translations): string {
  return t.pages.settings.routing.regions[region].replace(/\s*\([^)]*\)$/, "");
}
