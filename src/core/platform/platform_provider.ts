import { provider } from "../state/provider.ts";
import type { Platform } from "./platform.ts";

/** The code that creates the container supplies the platform with `overrideWith`. */
export const platformProvider = provider<Platform>(() => {
  throw new Error("the container was made without a platform");
});
