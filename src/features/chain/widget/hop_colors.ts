import type { ChainMode } from "../../../singbox/model/chain_mode.ts";
import type { ChainType } from "../../../singbox/model/chain_type.ts";

/** The two colours by which a hop is known. */
export function hopColors(type: ChainType, mode: ChainMode): readonly [string, string] {
  if (mode === "profile") return ["#4da3e8", "#3cc8e0"];
  return type === "unblocker" ? ["#ff8a3d", "#ffb347"] : ["#5bd68a", "#3cc8e0"];
}
