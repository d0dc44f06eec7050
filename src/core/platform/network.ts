import type { Observable } from "rxjs";

export type Headers = readonly (readonly [name: string, value: string])[];

export interface HttpRequest {
  readonly url: string;
  readonly method?: string;
  readonly headers?: Headers;
  /** "2" means HTTP/2 with no fallback. Requests to the same server share a connection. */
  readonly version?: "1.1" | "2";
  /** The request goes through the core's local HTTP proxy at this port, or else by the device's default route. */
  readonly proxy?: { readonly port: number; readonly user?: string; readonly password?: string };
  /**
   * The client shows `certificate` (mutual TLS), and the server must show `trust`, whose dates don't count: the clock may
   * be wrong. All three values are PEM.
   */
  readonly tls?: { readonly certificate: string; readonly key: string; readonly trust: string };
  /** Unless this is set, redirects are followed. A redirect to another host drops the authorization. */
  readonly keepRedirect?: boolean;
  /** Sending the request may take this many milliseconds. */
  readonly sendTimeout?: number;
  /** The wait for the response's next bytes may take this many milliseconds. */
  readonly receiveTimeout?: number;
}

export type HttpEvent =
  | { readonly kind: "head"; readonly url: string; readonly status: number; readonly headers: Headers }
  | { readonly kind: "data"; readonly bytes: Uint8Array }
  | { readonly kind: "end"; readonly trailers: Headers };

/** A connection fails with a `PlatformError` that has one of these codes. */
export type NetworkErrorCode =
  "timeout" | "dns" | "refused" | "reset" | "unreachable" | "certificate" | "tls" | "port_in_use" | "other";

export interface Endpoint {
  readonly host: string;
  readonly port: number;
}

/** The event "open" comes first, and only once. */
export type TcpEvent =
  { readonly kind: "open"; readonly local: Endpoint } | { readonly kind: "data"; readonly bytes: Uint8Array };

export interface Datagram {
  readonly remote: Endpoint;
  readonly bytes: Uint8Array;
}

export type UdpEvent = { readonly kind: "open"; readonly local: Endpoint } | ({ readonly kind: "data" } & Datagram);

/** Unsubscribing closes the connection. The last argument, an observable, carries the data that the page sends. */
export interface Network {
  request(request: HttpRequest, body?: Observable<Uint8Array>): Observable<HttpEvent>;
  /** The sending side is closed when `outgoing` completes. */
  tcp(remote: Endpoint & { readonly timeout?: number }, outgoing?: Observable<Uint8Array>): Observable<TcpEvent>;
  udp(local: Partial<Endpoint>, outgoing: Observable<Datagram>): Observable<UdpEvent>;
  /** Resolves a host name to its IPv4 or IPv6 addresses with the device's own resolver. */
  lookup(host: string, family: 4 | 6): Promise<string[]>;
}
