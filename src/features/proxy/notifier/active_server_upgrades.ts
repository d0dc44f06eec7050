import { provider } from "../../../core/state/provider.ts";
import { serverUpgradesOf } from "../model/server_upgrades.ts";
import { mainOutboundsNotifierProvider } from "./main_outbounds_notifier.ts";

/** What the servers of the running profile have to do. */
export const activeServerUpgradesProvider = provider(
  (ref) => {
    const { value } = ref.watch(mainOutboundsNotifierProvider);
    return value ? serverUpgradesOf(value) : [];
  },
  { disposeDelay: 0 },
);
