/*
 * Defines the WARP tunnels; ChainMode.fromKey also uses their names to recognise a WARP hop.
 */
import type { Translations } from "../../core/localization/translations.ts";

export type WarpTunnel = "auto" | "warp" | "awg" | "masque";

export const WarpTunnel = {
  names: { auto: "warp_auto", warp: "warp", awg: "warp_awg", masque: "warp_masque" } as const,

  present(tunnel: WarpTunnel, { common, pages }: Translations): string {
    // The first two have common texts, the others a title in the chain settings.
    return tunnel === "auto" || tunnel === "warp" ? common[tunnel] : pages.settings.chain.warp[tunnel].title;
  },
};
