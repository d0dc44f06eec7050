import type { Observable } from "rxjs";

/** The named channels of the platform host. */
export interface Channels {
  /** Calls a method; null where the host does not know it. */
  invoke(channel: string, method: string, args?: unknown): Promise<unknown>;
  /** What the host reports; a new listener first gets the present state where the channel has one. */
  events(channel: string): Observable<unknown>;
}
