import type { Translations } from "../localization/translations.ts";
import { UnionMember } from "../utils/union_member.ts";

/** An error as a person reads it: a title and, when there is more to say, a detail. */
export interface PresentedError {
  readonly type: string;
  readonly message?: string | undefined;
}

/**
 * An error that presents itself in the user's language. The failures of one layer are a closed union of such classes,
 * told apart by `name`, such as "ProfileFailure.notFound":
 *
 *     export type ProfileFailure = ProfileNotFoundFailure | ProfileDownloadFailure | ProfileUnexpectedFailure;
 */
export abstract class Failure extends UnionMember {
  abstract present(t: Translations): PresentedError;
}

/** A failure that is part of normal life: never sent to the error reporter. */
export abstract class ExpectedFailure extends Failure {}

/** Not reported either, but part of the story when something else is. */
export abstract class ExpectedMeasuredFailure extends Failure {}

/** Wraps an error that a layer did not foresee; the inner error is what is shown and reported. */
export abstract class UnexpectedFailure extends Failure {
  readonly error: unknown;
  readonly stackTrace: string | undefined;

  constructor(error?: unknown, stackTrace = stackTraceOf(error)) {
    super();
    this.error = error;
    this.stackTrace = stackTrace;
  }
}

/** The frames alone, one a line. */
export function stackTraceOf(error: unknown): string | undefined {
  if (error instanceof UnexpectedFailure) return error.stackTrace;
  const stack = error instanceof Error ? (error.stack ?? "") : "";
  const firstFrame = stack.search(/^ +at /m);
  return firstFrame < 0 ? undefined : stack.slice(firstFrame);
}
