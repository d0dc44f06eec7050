import { color } from "../../../core/theme/css_colors.ts";
import type { HealthState } from "../model/connection_health.ts";

export const healthColor: Readonly<Record<HealthState, string>> = {
  ok: color.connected,
  pending: color.primary,
  failed: color.error,
  blocked: color.outline,
};
