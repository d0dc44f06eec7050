import type { Translations } from "../../core/localization/translations.ts";

export type WarpTunnel = "auto" | "warp" | "awg" | "masque";

export const WarpTunnel = {
  keys: { auto: "warp_auto", warp: "warp", awg: "warp_awg", masque: "warp_masque" } as const,

  present(tunnel: WarpTunnel, { common, pages }: Translations): string {
    if (tunnel === "auto" || tunnel === "warp") return common[tunnel];
    return pages.settings.chain.warp[tunnel].title;
  },
};
