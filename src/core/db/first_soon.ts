import { delay, elementAt, firstValueFrom, interval, map, type Observable, race } from "rxjs";

/** In seconds, counted one by one: while the page is blocked or frozen, it can take no answer, and at most one passes. */
const longestWait = 5;

/** The first value of a watched query. Unlike a watcher, who asks once can't wait until a failing storage works again. */
export const firstSoon = <T>(rows: Observable<T>): Promise<T> => {
  const end = interval(1000).pipe(
    elementAt(longestWait - 1),
    delay(0), // an answer that waits by now comes first
    map((): never => {
      throw new Error("the storage doesn't answer");
    }),
  );
  return firstValueFrom(race(rows, end));
};
