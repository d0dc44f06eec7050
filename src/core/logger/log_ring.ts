import { Subject } from "rxjs";
import { type LogCategory, logCategories } from "./log_category.ts";
import { isAtLeast, type Level } from "./log_level.ts";
import type { LogRecord } from "./log_record.ts";

/** The latest records, oldest first. */
export class LogRing {
  readonly added = new Subject<LogRecord>();
  readonly #records: LogRecord[] = [];
  #capacity: number;
  #changes = 0;

  constructor(capacity: number) {
    this.#capacity = capacity;
  }

  get length(): number {
    return this.#records.length;
  }

  /** Goes up with every change, for who looks now and then. */
  get changes(): number {
    return this.#changes;
  }

  get capacity(): number {
    return this.#capacity;
  }

  set capacity(capacity: number) {
    this.#capacity = capacity;
    this.#changed();
  }

  add(record: LogRecord): void {
    this.#records.push(record);
    this.#changed();
    this.added.next(record);
  }

  clear(): void {
    this.#records.length = 0;
    this.#changed();
  }

  /** The records that pass all three filters. */
  view(category: LogCategory | null, minLevel: Level, text: string): LogRecord[] {
    return this.#records.filter(
      ({ level, loggerName, message }) =>
        isAtLeast(level, minLevel) &&
        (category === null || logCategories[category].matches(loggerName)) &&
        message.includes(text),
    );
  }

  #changed() {
    this.#changes++;
    while (this.length > this.#capacity) this.#records.shift(); // unlike a splice, it moves no other record
  }
}

export const logRing = new LogRing(1000);
