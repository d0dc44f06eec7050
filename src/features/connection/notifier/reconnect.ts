import { provider } from "../../../core/state/provider.ts";
import type { ConnectionResult } from "../data/connection_repository.ts";
import { connectionNotifierProvider, type ReconnectOptions } from "./connection_notifier.ts";

/** Provides a function that resolves when a running tunnel has taken over, or refused, what was changed. */
export const reconnectProvider = provider((ref): ((options?: ReconnectOptions) => ConnectionResult) => {
  const connection = ref.watch(connectionNotifierProvider.notifier);
  return (options) => connection.reconnect(options);
});
