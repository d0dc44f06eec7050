import type { Translations } from "../../core/localization/translations.ts";
import type { ChainStatus } from "./chain_status.ts";

/** A hop that the tunnel can be chained through. */
export type ChainType = Exclude<ChainStatus, "off">;

export const ChainType = {
  present: (type: ChainType, t: Translations): string => t.pages.settings.chain.levels[type].title,
};
