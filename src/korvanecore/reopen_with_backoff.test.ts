import { concat, defer, type Observable, of, throwError } from "rxjs";
import { expect, test, vi } from "vitest";
import { reopenWithBackoff } from "./reopen_with_backoff.ts";

const cut = throwError(() => new Error("cut"));

test.each<[string, Observable<number>, number[]]>([
  ["after one message", of(1), [2, 4, 8, 16, 30, 30]],
  ["before any", cut, [2, 4, 8, 16, 30, 30]],
  ["after two", concat(of(1, 2), cut), [2, 2, 2, 2, 2, 2]],
])("a stream that is cut %s is opened again after %s", (_, stream, waits) => {
  vi.useFakeTimers();
  const opened: number[] = [];
  const subscription = reopenWithBackoff(
    defer(() => {
      opened.push(performance.now() / 1000);
      return stream;
    }),
  ).subscribe();
  vi.advanceTimersByTime(90_000);
  subscription.unsubscribe();
  vi.useRealTimers();
  expect(opened.slice(1, 7).map((time, index) => time - (opened[index] ?? 0))).toEqual(waits);
});
