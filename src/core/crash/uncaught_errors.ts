import { Code, ConnectError } from "@connectrpc/connect";
import { HttpClientError } from "../http_client/http_client_error.ts";
import { appLogger } from "../logger/logger.ts";
import { ExpectedFailure, ExpectedMeasuredFailure } from "../model/failure.ts";
import { appCrashStore } from "./app_crash_store.ts";
import { errorReporter } from "./error_reporter.ts";

const logger = appLogger("Uncaught");

/** For errors that nobody handles, in the view layer too; never throws. */
export function handleUncaughtError(error: unknown): void {
  logger.error("uncaught error", error);
  if (isExpected(error)) return;
  appCrashStore.record(error);
  errorReporter.report(error);
}

/** Hears of what is thrown or rejected anywhere in the page. */
export function listenForUncaughtErrors(page: EventTarget): void {
  page.addEventListener("error", (event) => {
    // The browser's own complaints, such as a slow ResizeObserver, come without an error.
    if ("error" in event && event.error) handleUncaughtError(event.error);
  });
  page.addEventListener("unhandledrejection", (event) => {
    if ("reason" in event) handleUncaughtError(event.reason);
  });
}

function isExpected(error: unknown): boolean {
  return (
    error instanceof ExpectedFailure ||
    error instanceof ExpectedMeasuredFailure ||
    (error instanceof HttpClientError && error.kind === "cancelled") ||
    (error instanceof ConnectError && error.code === Code.Canceled) ||
    (error instanceof DOMException && error.name === "AbortError")
  );
}
