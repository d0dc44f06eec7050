import type { AppProxyMode } from "../../../core/model/app_proxy_mode.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { provider } from "../../../core/state/provider.ts";
import { singboxConfigOptionsProvider } from "./core_options.ts";
import { optionTable } from "./option_table.ts";

/** The user's connection options, one stored preference each, and what follows from them. */
export const ConfigOptions = {
  ...optionTable,

  /** The kill switch keeps the VPN mode on, whatever is stored. */
  serviceModeInUse: provider((ref) => (ref.watch(optionTable.killSwitch) ? "tun" : ref.watch(optionTable.serviceMode))),
  killSwitchHoldToStop: provider((ref) => ref.watch(optionTable.killSwitch) && ref.watch(optionTable.killSwitchHold)),
  /** Unless the user lets their own routing apply, the kill switch suspends all that leads around the VPN. */
  nothingGetsOut: provider(
    (ref) => ref.watch(optionTable.killSwitch) && !ref.watch(optionTable.killSwitchCustomRouting),
  ),
  /** None while all apps go through the VPN. */
  perAppProxyModeInUse: provider((ref): AppProxyMode | null => {
    const isInUse = ref.watch(Preferences.perAppProxyEnabled) && !ref.watch(ConfigOptions.nothingGetsOut);
    return isInUse ? ref.watch(Preferences.perAppProxyMode) : null;
  }),
  hasExperimentalFeatures: provider(() => false),

  /** What the core receives, but for what the profile asks for. */
  singboxConfigOptions: singboxConfigOptionsProvider,
};
