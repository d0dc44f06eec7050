import { coreCalls } from "./core_calls.ts";
import { stateChanges } from "./state.ts";

await stateChanges();
await coreCalls();
