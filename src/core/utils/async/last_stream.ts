import { filter, firstValueFrom, type Observable, ReplaySubject } from "rxjs";

/** Remembers a stream's last value for those who come later. */
export class LastStream<T> {
  readonly #values = new ReplaySubject<T>(1);

  constructor(stream: Observable<T>) {
    stream.subscribe(this.#values);
  }

  /** The last value if it passes, else the next one that does; fails when the stream ends first. */
  firstWhere(test: (value: T) => boolean): Promise<T> {
    return firstValueFrom(this.#values.pipe(filter(test)));
  }
}
