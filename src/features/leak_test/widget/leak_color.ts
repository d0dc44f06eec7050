import { color } from "../../../core/theme/css_colors.ts";
import type { LeakVerdict } from "../model/leak_verdict.ts";

/** The same for everything that shows a verdict, text included. */
export const leakColor: Readonly<Record<LeakVerdict, string>> = {
  pending: color.primary,
  safe: color.success,
  unsure: color.warning,
  leak: color.error,
  unknown: color.onSurfaceVariant,
};
