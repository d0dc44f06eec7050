import type { Observable } from "rxjs";
import type { Endpoint, Headers } from "./network.ts";

/** The head of a request. Its body stays with the device until somebody wants it. */
export interface ServerRequest {
  readonly id: number;
  readonly remote: Endpoint;
  readonly method: string;
  /** Path and query as they came. */
  readonly target: string;
  readonly headers: Headers;
}

export type ServerEvent =
  { readonly kind: "open"; readonly local: Endpoint } | ({ readonly kind: "request" } & ServerRequest);

export interface ServerAnswer {
  readonly status: number;
  readonly headers?: Headers;
  readonly body?: Uint8Array;
  /** The path of one of the app's files, which is the body instead; the device reads it as it goes out. */
  readonly file?: string;
}

/** Answers other devices. */
export interface HttpServer {
  /** Listens on one address for as long as somebody subscribes; the end cuts all connections. */
  serve(local: Endpoint): Observable<ServerEvent>;
  /** The body of a request; null as soon as it turns out to have more bytes than that. */
  readBody(request: number, limit: number): Promise<Uint8Array | null>;
  /** Whether all of the answer went out. */
  answer(request: number, answer: ServerAnswer): Promise<boolean>;
}
