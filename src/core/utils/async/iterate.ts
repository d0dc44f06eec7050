import { materialize, type Observable, type ObservableNotification } from "rxjs";

/** Reads an observable one value at a time; it is subscribed to from the first read until the reader leaves. */
export async function* iterate<T>(source: Observable<T>): AsyncGenerator<T, undefined> {
  const waiting: ObservableNotification<T>[] = [];
  let wake = () => {};
  const subscription = source.pipe(materialize()).subscribe((event) => {
    waiting.push(event);
    wake();
  });
  try {
    for (;;) {
      const event = waiting.shift();
      if (event?.kind === "N") yield event.value;
      else if (event?.kind === "E") throw event.error;
      else if (event) return;
      else {
        await new Promise<void>((resolve) => {
          wake = resolve;
        });
      }
    }
  } finally {
    subscription.unsubscribe();
  }
}
