import type { NetworkErrorCode } from "../platform/network.ts";
import { PlatformError } from "../platform/platform_error.ts";

type HttpClientErrorKind = "timeout" | "badResponse" | "connectionError" | "badCertificate" | "cancelled" | "other";

/** How a request of `DioHttpClient` fails. */
export class HttpClientError extends Error {
  readonly kind: HttpClientErrorKind;

  constructor(kind: HttpClientErrorKind, message: string, options?: ErrorOptions) {
    super(message, options);
    this.name = "HttpClientError";
    this.kind = kind;
  }
}

const kinds: Partial<Record<string, HttpClientErrorKind>> = {
  timeout: "timeout",
  dns: "connectionError",
  refused: "connectionError",
  reset: "connectionError",
  unreachable: "connectionError",
  tls: "connectionError",
  certificate: "badCertificate",
} satisfies Partial<Record<NetworkErrorCode, HttpClientErrorKind>>;

export function asHttpClientError(error: unknown): HttpClientError {
  if (error instanceof HttpClientError) return error;
  const kind = error instanceof PlatformError ? kinds[error.code] : undefined;
  return new HttpClientError(kind ?? "other", error instanceof Error ? error.message : String(error), { cause: error });
}
