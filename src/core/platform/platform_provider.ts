import { provider } from "../state/provider.ts";
import type { Platform } from "./platform.ts";

/** The device; whoever makes the container hands it in with `overrideWith`. */
export const platformProvider = provider<Platform>(() => {
  throw new Error("the container was made without a platform");
});
