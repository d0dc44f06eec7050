import { catchError, defer, EMPTY, map, type Observable, repeat, timer } from "rxjs";

const firstWait = 2000;
const longestWait = 30_000;

/**
 * Opens a stream again whenever it ends or fails, after a wait that doubles each time. By default only a second message
 * resets the wait: the first one, the present state, comes even from a core that is about to fall over.
 */
export const reopened = <T>(
  stream: Observable<T>,
  resetsWait: (message: T, index: number) => boolean = (_, index) => index === 1,
): Observable<T> =>
  defer(() => {
    let wait = firstWait;
    return stream.pipe(
      map((message, index) => {
        if (resetsWait(message, index)) wait = firstWait;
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
