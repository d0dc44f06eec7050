import { Observable } from "rxjs";

/** Wraps a streaming RPC in an observable. Each subscriber gets its own call, which unsubscribing cancels. */
export const callStream = <T>(open: (signal: AbortSignal) => AsyncIterable<T>): Observable<T> =>
  new Observable((subscriber) => {
    // Leaving the loop would not end the call; only the abort signal does.
    const controller = new AbortController();
    const deliver = async () => {
      for await (const message of open(controller.signal)) subscriber.next(message);
    };
    deliver().then(
      () => subscriber.complete(),
      (error) => subscriber.error(error),
    );
    return () => controller.abort();
  });
