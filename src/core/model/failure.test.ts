import { expect, test } from "vitest";
import { sameValue } from "../utils/same_value.ts";
import { ExpectedFailure, UnexpectedFailure } from "./failure.ts";

class OrderLateFailure extends ExpectedFailure {
  readonly name = "OrderFailure.late";
  readonly days: readonly number[];
  readonly reason: string | undefined;

  constructor(days: readonly number[], reason?: string) {
    super();
    this.days = days;
    this.reason = reason;
  }
  present() {
    return { type: "Late" };
  }
}

class OrderUnexpectedFailure extends UnexpectedFailure {
  readonly name = "OrderFailure.unexpected";
  present() {
    return { type: "Unexpected" };
  }
}

test("a failure names its member and fields in logs", () => {
  expect(String(new OrderLateFailure([1, 2]))).toBe("OrderFailure.late(days: [1, 2], reason: null)");
  expect(String(new OrderUnexpectedFailure("no route"))).toBe(
    "OrderFailure.unexpected(error: no route, stackTrace: null)",
  );
});

test("failures are the same when member and fields are", () => {
  expect(sameValue(new OrderLateFailure([1, 2]), new OrderLateFailure([1, 2]))).toBe(true);
  expect(sameValue(new OrderLateFailure([1, 2]), new OrderLateFailure([1, 3]))).toBe(false);
  expect(sameValue(new OrderUnexpectedFailure(), new OrderLateFailure([]))).toBe(false);
});

test("an unexpected failure keeps the stack trace of what it wraps", () => {
  const inner = new OrderUnexpectedFailure(new RangeError("too far"));
  expect(new OrderUnexpectedFailure(inner).stackTrace).toMatch(/^ +at .*failure\.test/);
});
