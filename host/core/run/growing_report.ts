import { Code, ConnectError } from "@connectrpc/connect";
import { map, type Observable, take, throwError, timer } from "rxjs";
import type { Scenarios } from "../scenarios.ts";

/** A check that reports at once and again after each of its steps. */
export function growingReport<T>(
  scenarios: Scenarios,
  options: { steps: number; pace: number },
  report: (stepsDone: number) => T,
): Observable<T> {
  if (scenarios.has("checks-fail")) {
    return throwError(() => new ConnectError("the check could not run", Code.Internal));
  }
  const reports = scenarios.has("checks-cut") ? 2 : options.steps + 1;
  return timer(0, options.pace / scenarios.speed).pipe(take(reports), map(report));
}
