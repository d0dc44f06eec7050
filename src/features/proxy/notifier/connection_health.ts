/*
 * Combines the connection's status, the core's outbounds, the chain's status and the card's hop
 * step into one judgement of the connection's health.
 */
import { provider } from "../../../core/state/provider.ts";
import { runningChainStatusProvider } from "../../connection/data/running_options.ts";
import { ConnectionHealth } from "../../connection/model/connection_health.ts";
import { NotResponding } from "../../connection/model/connection_status.ts";
import { connectionNotifierProvider } from "../../connection/notifier/connection_notifier.ts";
import { activeProxyCardProvider } from "./active_proxy_card.ts";
import { mainOutboundsNotifierProvider } from "./main_outbounds_notifier.ts";

/** None while the tunnel does not run or respond, and before the core has told of its proxies. */
export const connectionHealthProvider = provider((ref): ConnectionHealth | null => {
  const status = ref.watch(connectionNotifierProvider, ({ value }) => value);
  // Leaves before the list and the card are watched, so that their news causes no rebuild while
  // nothing runs.
  if (!status?.isRunning || status instanceof NotResponding) return null;
  const list = ref.watch(mainOutboundsNotifierProvider, ({ value }) => value);
  // Watches the step alone, so that other changes to the card don't reach the health.
  const hopStep = ref.watch(activeProxyCardProvider, (card) => card?.hopStep);
  return list ? ConnectionHealth.from(status, list, ref.watch(runningChainStatusProvider), hopStep) : null;
});
