import type { Ref } from "../../../core/state/ref.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";

/** How many bytes one speed test sends, by the user's choice of 1 to 50 MB. */
export const uploadTestBytes = (ref: Ref): number =>
  Math.min(50, Math.max(1, ref.read(ConfigOptions.uploadTestSize))) * 1024 * 1024;
