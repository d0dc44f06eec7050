import type { Translations } from "../../core/localization/translations.ts";
import { WarpTunnel } from "./warp_tunnel.ts";

export type ChainMode = "psiphon" | "warp" | "profile";

/** The engine of a chain hop. */
export const ChainMode = {
  names: { psiphon: "psiphon", warp: "warp_auto", profile: "profile" } as const,

  /** For WARP the core names the tunnel, not the engine. */
  fromKey(key: string): ChainMode | null {
    if (Object.values<string>(WarpTunnel.names).includes(key)) return "warp";
    return key === "psiphon" || key === "profile" ? key : null;
  },

  present: (mode: ChainMode, t: Translations): string => t.common[mode],
};
