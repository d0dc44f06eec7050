import { catchError, defer, EMPTY, map, type Observable, repeat, timer } from "rxjs";

const initialDelay = 2000;
const maxDelay = 30_000;

/**
 * Reopens a stream whenever it ends or fails, after a delay that doubles each time. By default only the second message
 * resets the delay, because even a core that is about to crash sends the first one, its current state.
 */
export const reopenWithBackoff = <T>(
  stream: Observable<T>,
  resetsDelay: (message: T, index: number) => boolean = (_, index) => index === 1,
): Observable<T> =>
  defer(() => {
    let delay = initialDelay;
    return stream.pipe(
      map((message, index) => {
        if (resetsDelay(message, index)) delay = initialDelay;
        return message;
      }),
      catchError(() => EMPTY),
      repeat({
        delay: () => {
          const pause = timer(delay);
          delay = Math.min(2 * delay, maxDelay);
          return pause;
        },
      }),
    );
  });
