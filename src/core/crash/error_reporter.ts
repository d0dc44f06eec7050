import { lastValueFrom, of } from "rxjs";
import { infraLogger } from "../logger/logger.ts";
import { redact } from "../logger/redact.ts";
import { ExpectedFailure, ExpectedMeasuredFailure, stackTraceOf, UnexpectedFailure } from "../model/failure.ts";
import type { Network } from "../platform/network.ts";
import { textOf } from "../utils/format/text_form.ts";

const keptBreadcrumbs = 50;

const logger = infraLogger("ErrorReporter");

/** Sends errors to the maker while the user allows that; with an empty endpoint it does nothing. */
export class ErrorReporter {
  #endpoint = "";
  #network: Network | undefined;
  #breadcrumbs: string[] = [];

  start(network: Network, endpoint: string): void {
    this.#endpoint = endpoint;
    if (endpoint) this.#network = network;
  }

  stop(): void {
    this.#network = undefined;
    this.#breadcrumbs = [];
  }

  /** What happened before an error is sent along with it. */
  addBreadcrumb(message: string): void {
    if (!this.#network) return;
    this.#breadcrumbs = [...this.#breadcrumbs, redact(message, "secretsAndAddresses")].slice(-keptBreadcrumbs);
  }

  /** Never fails. */
  async report(error: unknown): Promise<void> {
    if (!this.#network || error instanceof ExpectedFailure) return;
    if (error instanceof ExpectedMeasuredFailure) return this.addBreadcrumb(String(error));
    if (error instanceof UnexpectedFailure && error.error !== undefined) return this.report(error.error);
    const report = {
      error: redact(textOf(error), "secretsAndAddresses"),
      stackTrace: stackTraceOf(error),
      breadcrumbs: this.#breadcrumbs,
    };
    const request = {
      url: this.#endpoint,
      method: "POST",
      headers: [["content-type", "application/json"]],
      receiveTimeout: 15_000,
    } as const;
    const body = new TextEncoder().encode(JSON.stringify(report));
    await lastValueFrom(this.#network.request(request, of(body))).catch((problem) =>
      logger.warning("error sending an error report", problem),
    );
  }
}

export const errorReporter = new ErrorReporter();
