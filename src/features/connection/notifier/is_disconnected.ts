import { provider } from "../../../core/state/provider.ts";
import { Disconnected } from "../model/connection_status.ts";
import { connectionNotifierProvider } from "./connection_notifier.ts";

/** Whether apps reach the network without the tunnel. It is true until the core has reported its status. */
export const isDisconnectedProvider = provider((ref) => {
  const status = ref.watch(connectionNotifierProvider).value;
  return !status || status instanceof Disconnected;
});
