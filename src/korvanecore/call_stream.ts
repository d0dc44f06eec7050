import { Observable } from "rxjs";

/** One streaming call for each listener; it is cancelled when the listener leaves. */
export const callStream = <T>(open: (signal: AbortSignal) => AsyncIterable<T>): Observable<T> =>
  new Observable((subscriber) => {
    // To leave the loop is not enough: only the signal ends the call.
    const end = new AbortController();
    const deliver = async () => {
      for await (const message of open(end.signal)) subscriber.next(message);
    };
    deliver().then(
      () => subscriber.complete(),
      (error) => subscriber.error(error),
    );
    return () => end.abort();
  });
