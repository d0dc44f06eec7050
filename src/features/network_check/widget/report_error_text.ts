import type { Translations } from "../../../core/localization/translations.ts";
import { errorText } from "../../../korvanecore/rpc_texts.ts";
import { NoReport } from "../../../korvanecore/until_done.ts";

/** Why the core did not finish a report. */
export const reportErrorText = (error: unknown, { pages }: Translations): string =>
  error instanceof NoReport ? pages.filternet.noReport : errorText(error);
