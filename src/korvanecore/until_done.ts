import { concat, type Observable, takeWhile, throwError } from "rxjs";

/** The core ended a report before it was done. */
export class NoReport extends Error {}

/** Ends with the first part that is marked as done, and fails without one. */
export const untilDone = <T extends { readonly done: boolean }>(parts: Observable<T>): Observable<T> =>
  concat(
    parts,
    throwError(() => new NoReport()),
  ).pipe(takeWhile(({ done }) => !done, true));
