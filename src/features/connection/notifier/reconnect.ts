import { provider } from "../../../core/state/provider.ts";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";

/** Has a running tunnel take over what changed in its profile. Does nothing until there is a connection to hand it in. */
export const reconnectProvider = provider((): ((profile: ProfileEntity) => Promise<void>) => async () => {});
