import type { Observable } from "rxjs";

export type Headers = readonly (readonly [name: string, value: string])[];

export interface HttpRequest {
  readonly url: string;
  readonly method?: string;
  readonly headers?: Headers;
  /** "2" is HTTP/2 alone, over a connection that requests to one place share. */
  readonly version?: "1.1" | "2";
  /** The running core's local proxy; without it the request takes the device's own way. */
  readonly proxy?: { readonly port: number; readonly user?: string; readonly password?: string };
  /** The client's own certificate, and the only one that the server may show. All PEM. */
  readonly tls?: { readonly certificate: string; readonly key: string; readonly trust: string };
  /** Otherwise a redirect is followed, and leaves authorization behind when it leads to another host. */
  readonly keepRedirect?: boolean;
  /** Milliseconds to send the request, and until the answer's next bytes. */
  readonly sendTimeout?: number;
  readonly receiveTimeout?: number;
}

export type HttpEvent =
  | { readonly kind: "head"; readonly url: string; readonly status: number; readonly headers: Headers }
  | { readonly kind: "data"; readonly bytes: Uint8Array }
  | { readonly kind: "end"; readonly trailers: Headers };

/** The codes of the `PlatformError` with which a connection fails. */
export type NetworkErrorCode =
  "timeout" | "dns" | "refused" | "reset" | "unreachable" | "certificate" | "tls" | "port_in_use" | "other";

export interface Endpoint {
  readonly host: string;
  readonly port: number;
}

/** `open` comes once, first. */
export type TcpEvent =
  { readonly kind: "open"; readonly local: Endpoint } | { readonly kind: "data"; readonly bytes: Uint8Array };

export interface Datagram {
  readonly remote: Endpoint;
  readonly bytes: Uint8Array;
}

export type UdpEvent = { readonly kind: "open"; readonly local: Endpoint } | ({ readonly kind: "data" } & Datagram);

/** Ending a subscription closes what it opened. What the page sends is the observable handed over last. */
export interface Network {
  request(request: HttpRequest, body?: Observable<Uint8Array>): Observable<HttpEvent>;
  /** The end of `outgoing` closes the sending side. */
  tcp(remote: Endpoint & { readonly timeout?: number }, outgoing?: Observable<Uint8Array>): Observable<TcpEvent>;
  udp(local: Partial<Endpoint>, outgoing: Observable<Datagram>): Observable<UdpEvent>;
  /** The addresses of a name in one version of IP, as the device's own resolver knows them. */
  lookup(host: string, family: 4 | 6): Promise<string[]>;
}
