import { firstValueFrom, type Observable, throwError, timeout } from "rxjs";

const longestWait = 5000;

/** The first value of a watched query. Unlike a watcher, who asks once can't wait until a failing storage works again. */
export const firstSoon = <T>(rows: Observable<T>): Promise<T> =>
  firstValueFrom(
    rows.pipe(timeout({ first: longestWait, with: () => throwError(() => new Error("the storage doesn't answer")) })),
  );
