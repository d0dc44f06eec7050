export type HttpClientErrorKind =
  "timeout" | "badResponse" | "connectionError" | "badCertificate" | "cancelled" | "other";

/** How a request of `DioHttpClient` fails. */
export class HttpClientError extends Error {
  readonly kind: HttpClientErrorKind;

  constructor(kind: HttpClientErrorKind, message: string, options?: ErrorOptions) {
    super(message, options);
    this.name = "HttpClientError";
    this.kind = kind;
  }
}
