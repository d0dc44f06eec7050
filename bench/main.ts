import { addSubscription } from "./add_subscription.ts";
import { coreCalls } from "./core_calls.ts";
import { profilesList } from "./profiles_list.ts";
import { startUp } from "./start_up.ts";
import { stateChanges } from "./state.ts";

await stateChanges();
await coreCalls();
await profilesList();
await addSubscription();
await startUp();
