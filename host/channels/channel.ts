import type { Observable } from "rxjs";

/** One named channel of the platform host. */
export interface Channel {
  readonly name: string;
  /** Null for a method that the channel does not know. */
  invoke?(method: string, args: unknown): unknown;
  readonly events?: Observable<unknown>;
}
