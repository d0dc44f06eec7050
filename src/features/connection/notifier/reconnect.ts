import { provider } from "../../../core/state/provider.ts";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";
import { connectionNotifierProvider } from "./connection_notifier.ts";

/** Provides a function that reloads a running tunnel after its profile has changed. */
export const reconnectProvider = provider((ref): ((profile: ProfileEntity) => Promise<void>) => {
  const connection = ref.watch(connectionNotifierProvider.notifier);
  return (profile) => connection.reconnect(profile);
});
