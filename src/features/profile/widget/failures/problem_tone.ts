import { color } from "../../../../core/theme/css_colors.ts";
import type { DownloadProblemSide } from "../../model/download_problem.ts";

export interface Tone {
  readonly container: string;
  readonly onContainer: string;
  readonly accent: string;
}

/** The colours that tell whose fault it is. */
export const toneOf: Record<DownloadProblemSide, Tone> = {
  provider: { container: color.tertiaryContainer, onContainer: color.onTertiaryContainer, accent: color.tertiary },
  subscription: { container: color.primaryContainer, onContainer: color.onPrimaryContainer, accent: color.primary },
  network: { container: color.errorContainer, onContainer: color.onErrorContainer, accent: color.error },
  unknown: { container: color.surfaceContainerHighest, onContainer: color.onSurfaceVariant, accent: color.outline },
};
