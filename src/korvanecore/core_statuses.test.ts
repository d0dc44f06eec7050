/*
 * Checks which statuses come out of CoreStatuses for a given order of host events and core
 * reports. Each case is a list of news that statusesOf feeds in one item at a time through three
 * subjects, two for the host's channels and one for the core's report stream. The statuses are
 * collected as text, so a comparison covers kind, alert and message at once, and a suppressed
 * repeat shows as a missing entry.
 */
import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { of, Subject } from "rxjs";
import { expect, test } from "vitest";
import type { Channels } from "../core/platform/channels.ts";
import { iterate } from "../core/utils/async/iterate.ts";
import type { CoreClient } from "./core_interface/core_interface.ts";
import { CoreStatuses } from "./core_statuses.ts";
import { type CoreReport, CoreReportSchema, MessageType, RunState } from "./generated/kcore/lifecycle_pb.ts";

/** Events of the host's two channels, and reports of the core. */
type News = { status: string } | { alert: unknown; message?: string } | MessageInitShape<typeof CoreReportSchema>;

/** What comes in, one after another, and the statuses that it makes. */
async function statusesOf(news: readonly News[]) {
  const events = { status: new Subject<unknown>(), alerts: new Subject<unknown>() };
  const reports = new Subject<CoreReport>();
  // The subject keeps nothing for later, so a report that is sent while CoreStatuses doesn't watch
  // the core is lost.
  const core = { watchStatus: () => iterate(reports) } as unknown as CoreClient;
  const channels = {
    invoke: async () => null,
    events: (name: string) => (name === "com.korvane.app/service.status" ? events.status : events.alerts),
  } as Channels;
  const statuses = new CoreStatuses(channels, of(core));
  const seen: string[] = [];
  statuses.all.subscribe((status) => seen.push(status.toString()));
  for (const one of news) {
    if ("state" in one) reports.next(create(CoreReportSchema, one));
    else ("alert" in one ? events.alerts : events.status).next(one);
    // Reports pass through an async stream, so each item gets a turn of the event loop to arrive.
    // Otherwise a following stop could cut off a report that is still on its way.
    await new Promise((resolve) => setTimeout(resolve));
  }
  statuses.dispose();
  return seen;
}

const started = { status: "started" };
/**
 * A stop without a reason shows only if the latest status isn't a stop already.
 */
const stopped = "CoreStopped(alert: null, message: null)";

// In the last case the unknown alert gives the one stop, "dozing" and the alert 5 are dropped,
// "started" adds no CoreStarting because there is a status already, and state 99 converts to
// undefined, which is ignored.
test.each<[string, News[], string[]]>([
  [
    "the reason of a stop stays",
    [{ alert: "serviceLost", message: "killed" }, { status: "stopped" }],
    ["CoreStopped(alert: serviceLost, message: killed)"],
  ],
  [
    "a page that is loaded while the tunnel runs asks the core",
    [started, { state: RunState.STARTED }],
    ["CoreStarting()", "CoreStarted()"],
  ],
  [
    "each status shows once, and the core is no longer heard once the service stops",
    [
      { status: "stopped" },
      { status: "starting" },
      started,
      { state: RunState.STARTING },
      { state: RunState.WAITING },
      { state: RunState.NO_AVAILABLE_PROXIES },
      { status: "stopping" },
      { state: RunState.STARTED },
      { status: "stopped" },
    ],
    [stopped, "CoreStarting()", "CoreWaiting()", "CoreNoAvailableProxies()", "CoreStopping()", stopped],
  ],
  [
    "the core says why it stopped",
    [started, { state: RunState.STOPPED, messageType: MessageType.START_FAILED, message: "no route" }],
    ["CoreStarting()", "CoreStopped(alert: startFailed, message: no route)"],
  ],
  [
    "the reason of an end that nobody asked for stays, whatever the dying core still says",
    [
      started,
      { state: RunState.STARTED },
      { alert: "serviceLost" },
      { state: RunState.STOPPING },
      { state: RunState.STOPPED },
      { status: "stopped" },
    ],
    ["CoreStarting()", "CoreStarted()", "CoreStopped(alert: serviceLost, message: null)"],
  ],
  [
    "news from a newer host or core does no harm",
    [{ alert: "batteryEmpty" }, { status: "dozing" }, { alert: 5 }, started, { state: 99 as RunState }],
    ["CoreStopped(alert: unknown, message: null)"],
  ],
])("%s", async (_, news, statuses) => {
  expect(await statusesOf(news)).toEqual(statuses);
});
