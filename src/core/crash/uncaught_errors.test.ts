import { Code, ConnectError } from "@connectrpc/connect";
import { beforeEach, expect, test, vi } from "vitest";
import { HttpClientError } from "../http_client/http_client_error.ts";
import { logRing } from "../logger/log_ring.ts";
import { ExpectedFailure } from "../model/failure.ts";
import { appCrashStore } from "./app_crash_store.ts";
import { listenForUncaughtErrors } from "./uncaught_errors.ts";

class CancelledFailure extends ExpectedFailure {
  readonly name = "CancelledFailure";
  present() {
    return { type: "Cancelled" };
  }
}

beforeEach(() => logRing.clear());

test("an error that nobody handles is logged and recorded, unless it is part of normal life", () => {
  const record = vi.spyOn(appCrashStore, "record").mockReturnValue();
  const page = new EventTarget();
  listenForUncaughtErrors(page);
  const reject = (reason: unknown) => page.dispatchEvent(Object.assign(new Event("unhandledrejection"), { reason }));

  page.dispatchEvent(Object.assign(new Event("error"), { error: "thrown" }));
  page.dispatchEvent(Object.assign(new Event("error"), { error: null, message: "ResizeObserver loop" }));
  reject("rejected");
  expect(record.mock.calls).toEqual([["thrown"], ["rejected"]]);

  reject(new CancelledFailure());
  reject(new HttpClientError("cancelled", ""));
  reject(new ConnectError("", Code.Canceled));
  reject(new DOMException("", "AbortError"));
  expect(record).toHaveBeenCalledTimes(2);
  expect(logRing.view("app", "SEVERE", "uncaught error")).toHaveLength(6);
});
