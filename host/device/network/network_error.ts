import type { NetworkErrorCode } from "../../../src/core/platform/network.ts";
import { PlatformError } from "../../../src/core/platform/platform_error.ts";

export const networkError = (code: NetworkErrorCode, message: string) => new PlatformError(code, message);

/** Puts an error of the system into the words of the app. */
export function asNetworkError(error: unknown) {
  if (error instanceof PlatformError) return error;
  const { code = "", message } = Object(error) as NodeJS.ErrnoException; // a page may send any value as its error
  return networkError(codes.find(([pattern]) => pattern.test(code))?.[1] ?? "other", message);
}

const codes: readonly (readonly [RegExp, NetworkErrorCode])[] = [
  [/^ETIMEDOUT$/, "timeout"],
  [/^(ENOTFOUND|EAI_)/, "dns"],
  [/^ECONNREFUSED$/, "refused"],
  [/^(ECONNRESET|EPIPE|ERR_STREAM_PREMATURE_CLOSE$|ERR_HTTP2_)/, "reset"],
  [/^(ENETUNREACH|EHOSTUNREACH|EADDRNOTAVAIL)$/, "unreachable"],
  [/^EADDRINUSE$/, "port_in_use"],
  [/^(EPROTO|ERR_SSL_)/, "tls"],
  [/CERT|^UNABLE_TO_|^HOSTNAME_MISMATCH$/, "certificate"],
];
