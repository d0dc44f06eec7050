import type { Translations } from "../../../core/localization/translations.ts";
import { ExpectedMeasuredFailure, type PresentedError } from "../../../core/model/failure.ts";

/** The rule file is damaged. No options can be built without it, so the user meets this far from the rules. */
export class RulesUnreadableFailure extends ExpectedMeasuredFailure {
  readonly name = "RulesFailure.unreadable";

  present({ errors, pages: { settings } }: Translations): PresentedError {
    const wayOut = [settings.title, settings.routing.title, settings.routing.routeRule.options.reset];
    return { type: errors.rulesUnreadable, message: wayOut.join(" › ") };
  }
}
