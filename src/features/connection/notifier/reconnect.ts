import { provider } from "../../../core/state/provider.ts";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";
import { connectionNotifierProvider } from "./connection_notifier.ts";

/** Has a running tunnel take over what changed in its profile. */
export const reconnectProvider = provider((ref): ((profile: ProfileEntity) => Promise<void>) => {
  const connection = ref.watch(connectionNotifierProvider.notifier);
  return (profile) => connection.reconnect(profile);
});
