/*
 * Runs the benchmarks one after another, so that they don't compete for the processor; one that
 * throws keeps the later ones from running.
 */
import { addSubscription } from "./add_subscription.ts";
import { coreCalls } from "./core_calls.ts";
import { logFlood } from "./log_flood.ts";
import { manyProxies } from "./many_proxies.ts";
import { profilesList } from "./profiles_list.ts";
import { startUp } from "./start_up.ts";
import { stateChanges } from "./state.ts";

await stateChanges();
await coreCalls();
await profilesList();
await addSubscription();
await startUp();
await manyProxies();
await logFlood();
