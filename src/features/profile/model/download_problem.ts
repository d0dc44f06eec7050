/*
 * Sorts the outcome of a subscription's download into one named problem, or null for success. An
 * error of the core decides first, then the HTTP status, and for a 401 also the sign-in
 * challenges. The name then leads to its traits, its support code and its translated text.
 */
import type { Translations } from "../../../core/localization/translations.ts";
import { FetchUrlError, type FetchUrlResponse } from "../../../korvanecore/generated/kcore/fetch_pb.ts";

/** Whose fault it is. */
export type DownloadProblemSide = "provider" | "subscription" | "network" | "unknown";

interface Traits {
  /** What the user can tell support; the HTTP status for a problem without one. */
  readonly code?: string;
  readonly side: DownloadProblemSide;
  /** Where on the way it stopped: 0 the device, 1 the internet, 2 the provider. */
  readonly failedStop?: 0 | 1 | 2;
  /** A second try may help. */
  readonly mayPass: boolean;
}

/**
 * The keys make up the DownloadProblem type, and each needs its own text in the translations. The
 * entries without a code are just those that ofStatus returns, since there the status serves as
 * the code.
 */
const problems = {
  serverError: { side: "provider", failedStop: 2, mayPass: true },
  notFound: { side: "subscription", failedStop: 2, mayPass: false },
  authRequired: { side: "subscription", failedStop: 2, mayPass: false },
  denied: { side: "subscription", failedStop: 2, mayPass: false },
  tooManyRequests: { side: "provider", failedStop: 2, mayPass: true },
  badStatus: { side: "provider", failedStop: 2, mayPass: false },
  tooLarge: { code: "TOO_LARGE", side: "provider", failedStop: 2, mayPass: false },
  noInternet: { code: "NET_OFFLINE", side: "network", failedStop: 0, mayPass: true },
  dns: { code: "DNS_NOT_FOUND", side: "network", failedStop: 1, mayPass: true },
  certificate: { code: "TLS_CERT", side: "network", failedStop: 1, mayPass: false },
  reset: { code: "CONN_RESET", side: "network", failedStop: 1, mayPass: true },
  tls: { code: "TLS_FAILED", side: "network", failedStop: 1, mayPass: true },
  refused: { code: "CONN_REFUSED", side: "provider", failedStop: 2, mayPass: true },
  timeout: { code: "NET_TIMEOUT", side: "network", failedStop: 1, mayPass: true },
  unknown: { code: "UNKNOWN", side: "unknown", mayPass: true },
} as const satisfies Record<string, Traits>;

/** Why a subscription could not be downloaded. */
export type DownloadProblem = keyof typeof problems;

/**
 * Partial, because ofCore turns an error without an entry into "unknown".
 */
const ofErrors: Partial<Record<FetchUrlError, DownloadProblem>> = {
  [FetchUrlError.TIMEOUT]: "timeout",
  [FetchUrlError.DNS]: "dns",
  [FetchUrlError.REFUSED]: "refused",
  [FetchUrlError.RESET]: "reset",
  [FetchUrlError.UNREACHABLE]: "noInternet",
  [FetchUrlError.TLS]: "tls",
  [FetchUrlError.CERTIFICATE]: "certificate",
  [FetchUrlError.TOO_LARGE]: "tooLarge",
};

export const DownloadProblem = {
  // Widened to Traits, so that code and failedStop can be read for a problem whose entry lacks
  // them.
  traits: (problem: DownloadProblem): Traits => problems[problem],

  // A fixed code wins over the status: "dns" gives DNS_NOT_FOUND with any status, "denied" gives
  // "403" for 403 and "?" without a status.
  code: (problem: DownloadProblem, statusCode?: number): string =>
    DownloadProblem.traits(problem).code ?? String(statusCode ?? "?"),

  /** None when the download succeeded. */
  ofCore({ error, statusCode, headers }: FetchUrlResponse): DownloadProblem | null {
    // Comes before the status, since a response may carry an error together with a 200.
    if (error !== FetchUrlError.NONE) return ofErrors[error] ?? "unknown";
    if (statusCode >= 200 && statusCode <= 299) return null;
    // One response may have several such headers, and one header may list several challenges, so
    // all values are kept.
    const challenges = headers.filter(({ name }) => name === "www-authenticate").map(({ value }) => value);
    return DownloadProblem.ofStatus(statusCode, challenges);
  },

  /** The challenges are the ways to sign in that the server offers. */
  ofStatus(statusCode: number, challenges: readonly string[]): DownloadProblem {
    if (statusCode >= 500) return "serverError";
    if (statusCode === 404 || statusCode === 410) return "notFound";
    // Has to stand before the next line, which takes every other 401.
    if (statusCode === 401 && challenges.some(offersBasic)) return "authRequired";
    if (statusCode === 401 || statusCode === 403) return "denied";
    // What is left, such as an unfollowed 302, is a bad status.
    return statusCode === 429 ? "tooManyRequests" : "badStatus";
  },

  text({ errors }: Translations, problem: DownloadProblem, statusCode?: number) {
    const { title, why, tips } = errors.download[problem];
    // Some explanations are functions that need a number: a server error without a status speaks
    // of 500, other problems of 0.
    const code = statusCode ?? (problem === "serverError" ? 500 : 0);
    return { title, why: typeof why === "string" ? why : why({ code }), tips };
  },
};

/**
 * The scheme has to open the value or follow a comma: "Digest realm=a, Basic realm=b" matches,
 * "Digest realm=basic" doesn't.
 */
const offersBasic = (challenge: string) => /(^|,)\s*basic\b/i.test(challenge);
