import { PassThrough } from "node:stream";
import type { Observable, Subscriber } from "rxjs";
import { networkError } from "./network_error.ts";

/** Keeps what the page sends until the connection stands that it is meant for. */
export function keepUntilRead(source: Observable<Uint8Array>, subscriber: Subscriber<unknown>) {
  const stream = new PassThrough();
  subscriber.add(
    source.subscribe({
      next: (bytes) =>
        bytes instanceof Uint8Array
          ? stream.write(bytes)
          : subscriber.error(networkError("other", "only bytes are sent")),
      error: (error) => subscriber.error(error),
      complete: () => stream.end(),
    }),
  );
  return stream;
}
