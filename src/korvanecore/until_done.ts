import { concat, type Observable, takeWhile, throwError } from "rxjs";

/** The core ended a report before it was done. */
export class NoReport extends Error {}

/** Completes after the first part that is marked as done, and fails with `NoReport` if the stream ends before that. */
export const untilDone = <T extends { readonly done: boolean }>(parts: Observable<T>): Observable<T> =>
  concat(
    parts,
    throwError(() => new NoReport()),
  ).pipe(takeWhile(({ done }) => !done, true));
