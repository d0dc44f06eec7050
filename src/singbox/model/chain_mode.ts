import type { Translations } from "../../core/localization/translations.ts";
import { WarpTunnel } from "./warp_tunnel.ts";

export type ChainMode = "psiphon" | "warp" | "profile";

/** The engine of a chain hop. */
export const ChainMode = {
  /** What the core calls them. */
  keys: { psiphon: "psiphon", warp: "warp_auto", profile: "profile" } as const,

  /** For WARP, the core names the tunnel. */
  fromKey(key: string): ChainMode | null {
    if (Object.values<string>(WarpTunnel.keys).includes(key)) return "warp";
    return key === "psiphon" || key === "profile" ? key : null;
  },

  present: (mode: ChainMode, t: Translations) => t.common[mode],
};
