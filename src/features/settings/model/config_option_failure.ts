/*
 * Carries whatever went wrong on the way; an inner `Failure` is presented in its own words,
 * anything else as a general unexpected error.
 */
import type { Translations } from "../../../core/localization/translations.ts";
import { Failure, type PresentedError, UnexpectedFailure } from "../../../core/model/failure.ts";

/** The core's options could not be built. */
export type ConfigOptionFailure = ConfigOptionUnexpectedFailure;

export class ConfigOptionUnexpectedFailure extends UnexpectedFailure {
  readonly name = "ConfigOptionFailure.unexpected";
  present(t: Translations): PresentedError {
    return this.error instanceof Failure ? this.error.present(t) : { type: t.errors.unexpected };
  }
}
