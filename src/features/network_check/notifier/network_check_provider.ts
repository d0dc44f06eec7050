import { NEVER } from "rxjs";
import { asyncProvider, family, provider } from "../../../core/state/provider.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { untilDone } from "../../../korvanecore/until_done.ts";
import { isDisconnectedProvider } from "../../connection/notifier/is_disconnected.ts";

/** What the network lets through; each build checks anew, and what comes through the tunnel doesn't count. */
export const networkCheckProvider = asyncProvider(
  (ref) => {
    const core = ref.watch(korvaneCoreServiceProvider);
    return ref.watch(isDisconnectedProvider) ? untilDone(core.networkCheck()) : NEVER;
  },
  { disposeDelay: 0 },
);

/** The same for a view that doesn't always want a check. */
export const networkCheckIf = family((isWanted: boolean) =>
  provider((ref) => (isWanted ? ref.watch(networkCheckProvider) : null), { disposeDelay: 0 }),
);
