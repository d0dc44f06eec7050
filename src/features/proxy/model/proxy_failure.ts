import type { Translations } from "../../../core/localization/translations.ts";
import { type PresentedError, UnexpectedFailure } from "../../../core/model/failure.ts";

/** Why the core did not do what was asked of its outbounds. */
export type ProxyFailure = ProxyUnexpectedFailure;

export class ProxyUnexpectedFailure extends UnexpectedFailure {
  readonly name = "ProxyFailure.unexpected";
  present(t: Translations): PresentedError {
    return { type: t.errors.unexpected };
  }
}
