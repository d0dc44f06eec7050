import { catchError, defer, EMPTY, map, type Observable, repeat, timer } from "rxjs";

const firstWait = 2000;
const longestWait = 30_000;

/**
 * Opens a stream again whenever it ends or fails, after a wait that doubles each time. Only a second message shows that
 * the stream holds: the first one, the present state, comes even from a core that is about to fall over.
 */
export const reopened = <T>(stream: Observable<T>): Observable<T> =>
  defer(() => {
    let wait = firstWait;
    return stream.pipe(
      map((message, index) => {
        if (index === 1) wait = firstWait;
        return message;
      }),
      catchError(() => EMPTY),
      repeat({
        delay: () => {
          const pause = timer(wait);
          wait = Math.min(2 * wait, longestWait);
          return pause;
        },
      }),
    );
  });
