import { Observable } from "rxjs";
import type { AsyncValue } from "../../../core/state/async_value.ts";
import { asyncProvider, family } from "../../../core/state/provider.ts";
import { type ServiceCheckReport, ServiceStatus } from "../../../korvanecore/generated/kcore/service_check_pb.ts";
import { proxyRepositoryProvider } from "../data/proxy_repository.ts";

/** Which online services work through an outbound; through the proxy in use for the empty tag. */
export const serviceCheckProvider = family((tag: string) =>
  asyncProvider((ref) => finished(ref.watch(proxyRepositoryProvider).checkServices(tag)), { disposeDelay: 0 }),
);

/** A check that breaks off is over: no service waits for its verdict any more, and the error says why. */
const finished = (reports: Observable<ServiceCheckReport>) =>
  new Observable<ServiceCheckReport>((subscriber) => {
    let latest: ServiceCheckReport | undefined;
    const breakOff = (error: unknown) => {
      if (latest && !latest.done) subscriber.next(brokenOff(latest));
      subscriber.error(error);
    };
    return reports.subscribe({
      next(report) {
        latest = report;
        subscriber.next(report);
      },
      error: breakOff,
      complete: () => (latest?.done ? subscriber.complete() : breakOff(new Error("the core ended it early"))),
    });
  });

const brokenOff = (report: ServiceCheckReport): ServiceCheckReport => ({
  ...report,
  done: true,
  results: report.results.map((result) =>
    result.status === ServiceStatus.CHECKING ? { ...result, status: ServiceStatus.UNKNOWN } : result,
  ),
});

export const isRunning = ({ busy, value }: AsyncValue<ServiceCheckReport>) => busy || value?.done === false;
