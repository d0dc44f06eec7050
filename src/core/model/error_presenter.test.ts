import { Code, ConnectError } from "@connectrpc/connect";
import { expect, test } from "vitest";
import { HttpClientError } from "../http_client/http_client_error.ts";
import { english as t } from "../localization/translations.ts";
import { ErrorPresenter } from "./error_presenter.ts";
import { ExpectedFailure, UnexpectedFailure } from "./failure.ts";

class OrderLateFailure extends ExpectedFailure {
  readonly name = "OrderFailure.late";
  present() {
    return { type: "Late" };
  }
}
class OrderUnexpectedFailure extends UnexpectedFailure {
  readonly name = "OrderFailure.unexpected";
  present() {
    return { type: "Order failed" };
  }
}

test.each([
  [new OrderLateFailure(), "Late", undefined],
  [new OrderUnexpectedFailure(), "Order failed", undefined],
  [new OrderUnexpectedFailure(new OrderUnexpectedFailure(new OrderLateFailure())), "Late", undefined],
  [new HttpClientError("timeout", "15 s"), "Connection timeout", undefined],
  [new HttpClientError("cancelled", "by the user"), "Unexpected connection error", undefined],
  [new ConnectError("no such profile", Code.NotFound), "Unexpected error", "no such profile"],
  [new ConnectError("", Code.NotFound), "Unexpected error", undefined],
  [new Error("get https://a.example?token=x"), "Unexpected error", "Error: get https://a.example?***"],
])("%s", (error, title, detail) => {
  expect(ErrorPresenter.errorToPair(t, error)).toEqual({ type: title, message: detail });
  expect(ErrorPresenter.presentError(t, error, "Sorry")).toEqual({
    type: "Sorry",
    message: detail ? `${title}\n${detail}` : title,
  });
});
