import { catchError, defer, EMPTY, map, type Observable, repeat, timer } from "rxjs";
import type { Logger } from "../core/logger/logger.ts";
import { durationText } from "../core/utils/format/duration_text.ts";

const initialDelay = 2000;
const maxDelay = 30_000;

interface Options<T> {
  /** Where each end of the stream is logged, and by which name. */
  readonly log?: { readonly logger: Logger; readonly name: string };
  /** By default only the second message does: even a core that is about to crash sends the first, its current state. */
  readonly resetsDelay?: (message: T, index: number) => boolean;
}

/** Reopens a stream whenever it ends or fails, after a delay that doubles each time. */
export const reopenWithBackoff = <T>(
  stream: Observable<T>,
  { log, resetsDelay = (_, index) => index === 1 }: Options<T> = {},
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
          log?.logger.debug(`${log.name} stream ended, resubscribing in ${durationText(delay)}`);
          const pause = timer(delay);
          delay = Math.min(2 * delay, maxDelay);
          return pause;
        },
      }),
    );
  });
