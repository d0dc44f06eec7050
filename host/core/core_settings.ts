import { Subject } from "rxjs";

/** The options that one core was given last. */
export class CoreSettings {
  current: Record<string, unknown> = {};
  readonly changes = new Subject<Record<string, unknown>>();

  replace(options: Record<string, unknown>) {
    this.current = options;
    this.changes.next(options);
  }
}
