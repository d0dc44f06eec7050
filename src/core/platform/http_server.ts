import type { Observable } from "rxjs";
import type { Endpoint, Headers } from "./network.ts";

/** The page gets only the head of a request. The body stays with the device until `readBody` is called. */
export interface ServerRequest {
  readonly id: number;
  readonly remote: Endpoint;
  readonly method: string;
  /** The target is the path with its query, exactly as the client sent it. */
  readonly target: string;
  readonly headers: Headers;
}

export type ServerEvent =
  { readonly kind: "open"; readonly local: Endpoint } | ({ readonly kind: "request" } & ServerRequest);

export interface ServerAnswer {
  readonly status: number;
  readonly headers?: Headers;
  readonly body?: Uint8Array;
  /** The device streams the app's file at this path in place of `body`. */
  readonly file?: string;
}

/** Lets the page answer HTTP requests from other devices. */
export interface HttpServer {
  /** Listens on one address. Unsubscribing stops the server and closes all its connections. */
  serve(local: Endpoint): Observable<ServerEvent>;
  /** Returns the body of a request, or null as soon as it turns out to be longer than `limit` bytes. */
  readBody(request: number, limit: number): Promise<Uint8Array | null>;
  /** Returns whether the whole response was sent. */
  answer(request: number, answer: ServerAnswer): Promise<boolean>;
}
