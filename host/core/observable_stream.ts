import { ReadableStream } from "node:stream/web";
import { EMPTY, fromEvent, type Observable, type Subscription, takeUntil } from "rxjs";

/** The messages of a streaming call; the end of the call ends the subscription. */
export function streamOf<T>(source: Observable<T>, signal: AbortSignal): AsyncIterable<T> {
  let subscription: Subscription | undefined;
  return new ReadableStream<T>({
    start(controller) {
      subscription = (signal.aborted ? EMPTY : source.pipe(takeUntil(fromEvent(signal, "abort")))).subscribe({
        next: (value) => controller.enqueue(value),
        error: (error) => controller.error(error),
        complete: () => controller.close(),
      });
    },
    cancel: () => subscription?.unsubscribe(),
  });
}
