import { provider } from "../../../core/state/provider.ts";
import { singboxConfigOptionsProvider } from "./core_options.ts";
import { optionTable } from "./option_table.ts";

/** The user's connection options, one stored preference each, and what follows from them. */
export const ConfigOptions = {
  ...optionTable,

  /** The kill switch keeps the VPN mode on, whatever is stored. */
  serviceModeInUse: provider((ref) => (ref.watch(optionTable.killSwitch) ? "tun" : ref.watch(optionTable.serviceMode))),
  killSwitchHoldToStop: provider((ref) => ref.watch(optionTable.killSwitch) && ref.watch(optionTable.killSwitchHold)),
  hasExperimentalFeatures: provider(() => false),

  /** What the core receives, but for what the profile asks for. */
  singboxConfigOptions: singboxConfigOptionsProvider,
};
