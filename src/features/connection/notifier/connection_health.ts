/*
 * Joins the tunnel's status, the core's list of proxies and the hop's step into one health value,
 * which follows each of them as it watches them all.
 */
import { provider } from "../../../core/state/provider.ts";
import { activeProxyCardProvider } from "../../proxy/notifier/active_proxy_card.ts";
import { mainOutboundsNotifierProvider } from "../../proxy/notifier/main_outbounds_notifier.ts";
import { runningChainStatusProvider } from "../data/running_options.ts";
import { ConnectionHealth } from "../model/connection_health.ts";
import { NotResponding } from "../model/connection_status.ts";
import { connectionNotifierProvider } from "./connection_notifier.ts";

/** None while the tunnel does not run or respond, and before the core has told of its proxies. */
export const connectionHealthProvider = provider((ref): ConnectionHealth | null => {
  const status = ref.watch(connectionNotifierProvider, ({ value }) => value);
  if (!status?.isRunning || status instanceof NotResponding) return null;
  const list = ref.watch(mainOutboundsNotifierProvider, ({ value }) => value);
  const hopStep = ref.watch(activeProxyCardProvider, (card) => card?.hopStep);
  // The chain is the one the tunnel runs with, not the stored wish. Without a card the step is
  // undefined, so `from` takes a hop for "connecting" and reports it as pending.
  return list ? ConnectionHealth.from(status, list, ref.watch(runningChainStatusProvider), hopStep) : null;
});
