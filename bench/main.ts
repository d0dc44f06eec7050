import { stateChanges } from "./state.ts";

await stateChanges();
