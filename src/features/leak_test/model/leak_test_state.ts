import { LeakTestReport } from "./leak_test_report.ts";
import { LeakVerdict } from "./leak_verdict.ts";

export interface LeakTestState {
  /** The connection's port for the app's own requests did not open, so nothing could be tested. */
  readonly portFailed: boolean;
  readonly report: LeakTestReport | null;
  readonly running: boolean;
}

export const LeakTestState = {
  idle: { portFailed: false, report: null, running: false } satisfies LeakTestState,

  /** What was found out by asking, without what the routing rules tell. */
  measured({ portFailed, report }: LeakTestState): LeakVerdict {
    if (portFailed) return "unknown";
    if (!report) return "pending";
    const { addressVerdict, ipv6Verdict, dnsVerdict, webRtcVerdict } = LeakTestReport;
    return LeakVerdict.worst([addressVerdict, ipv6Verdict, dnsVerdict, webRtcVerdict].map((of) => of(report)));
  },

  verdict(state: LeakTestState): LeakVerdict {
    const measured = LeakTestState.measured(state);
    return state.report ? LeakVerdict.worst([measured, LeakTestReport.routingVerdict(state.report)]) : measured;
  },

  /** How many of the four checks are over. */
  done({ report }: LeakTestState): number {
    if (!report) return 0;
    const { ipv6Verdict, dnsVerdict, webRtcVerdict } = LeakTestReport;
    const verdicts = [ipv6Verdict, dnsVerdict, webRtcVerdict].map((of) => of(report));
    return verdicts.filter((verdict) => verdict !== "pending").length + (report.exit.length > 0 ? 1 : 0);
  },
};
