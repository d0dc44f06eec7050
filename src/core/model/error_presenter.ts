import { ConnectError } from "@connectrpc/connect";
import { HttpClientError } from "../http_client/http_client_error.ts";
import type { Translations } from "../localization/translations.ts";
import { maskLink } from "../logger/mask_link.ts";
import { textOf } from "../utils/format/text_form.ts";
import { Failure, type PresentedError, UnexpectedFailure } from "./failure.ts";

/** Any error as a person reads it. */
export const ErrorPresenter = {
  errorToPair(t: Translations, error: unknown): PresentedError {
    if (error instanceof UnexpectedFailure && error.error !== undefined) {
      return ErrorPresenter.errorToPair(t, error.error);
    }
    if (error instanceof Failure) return error.present(t);
    if (error instanceof HttpClientError) return { type: presentHttpError(t, error) };
    const message = error instanceof ConnectError ? error.rawMessage : textOf(error);
    return { type: t.errors.unexpected, message: maskLink(message) || undefined };
  },

  /** The title alone. */
  presentShortError(t: Translations, error: unknown): string {
    return ErrorPresenter.errorToPair(t, error).type;
  },

  /** What a dialog with a title of its own says. */
  presentError(t: Translations, error: unknown, title: string): PresentedError {
    const { type, message } = ErrorPresenter.errorToPair(t, error);
    return { type: title, message: message ? `${type}\n${message}` : type };
  },
};

function presentHttpError(t: Translations, { kind }: HttpClientError): string {
  return kind === "cancelled" || kind === "other" ? t.errors.connection.unexpected : t.errors.connection[kind];
}
