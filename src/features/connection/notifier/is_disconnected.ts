import { provider } from "../../../core/state/provider.ts";
import { Disconnected } from "../model/connection_status.ts";
import { connectionNotifierProvider } from "./connection_notifier.ts";

/** Whether apps reach the network without the tunnel; so it is taken to be until the core has told its status. */
export const isDisconnectedProvider = provider((ref) => {
  const status = ref.watch(connectionNotifierProvider).value;
  return !status || status instanceof Disconnected;
});
