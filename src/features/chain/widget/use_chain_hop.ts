import { useWatch } from "../../../core/state/react.tsx";
import type { ChainMode } from "../../../singbox/model/chain_mode.ts";
import type { ChainType } from "../../../singbox/model/chain_type.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { chainModeOptions } from "../notifier/turn_on_chain.ts";

/** Whether a hop is on, and the engine that it runs on then. */
export function useChainHop(type: ChainType): { isOn: boolean; mode: ChainMode } {
  return {
    isOn: useWatch(ConfigOptions.chainStatus, (status) => status === type),
    mode: useWatch(chainModeOptions[type]),
  };
}
