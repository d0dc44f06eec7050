import { BehaviorSubject, filter, type Observable, Subscription, skip, switchMap } from "rxjs";
import { infraLogger } from "../core/logger/logger.ts";
import type { EventChannels } from "../core/platform/channel_table.ts";
import type { Channels } from "../core/platform/channels.ts";
import { sameValue } from "../core/utils/same_value.ts";
import { CoreStarting, type CoreStatus, CoreStopped, CoreStopping, coreAlertOf } from "../singbox/model/core_status.ts";
import { callStream } from "./call_stream.ts";
import type { CoreClient } from "./core_interface/core_interface.ts";
import { statusOf } from "./core_report.ts";
import { reopened } from "./reopened.ts";

const logger = infraLogger("CoreStatuses");

/** Joins what the platform host and the core tell about the core's state. */
export class CoreStatuses {
  readonly #statuses = new BehaviorSubject<CoreStatus | undefined>(undefined);
  /** The latest status, if there is one, and every later one. */
  readonly all = this.#statuses.pipe(filter((status) => status !== undefined));
  /** Only those from now on. */
  readonly changes = this.#statuses.pipe(
    skip(1),
    filter((status) => status !== undefined),
  );
  /** How many stops were published, for `publishStop`. */
  stops = 0;
  /** Whether the background core answers, by what the host says. */
  isServiceStarted = false;

  readonly #background: Observable<CoreClient>;
  readonly #events = new Subscription();
  #reports = new Subscription();

  /** `background` gives the background core's client as soon as there is one, and each one made anew. */
  constructor(channels: Channels, background: Observable<CoreClient>) {
    this.#background = background;
    this.#listen(channels, "service.status", ({ status }) => this.#hearStatus(status));
    this.#listen(channels, "service.alerts", ({ alert, message }) => {
      if (typeof alert !== "string") return false;
      this.#reports.unsubscribe(); // an alert ends the service, and what the core says of its end gives no reason
      this.report(new CoreStopped(coreAlertOf(alert), typeof message === "string" && message ? message : undefined));
      return true;
    });
  }

  /** None before the host has told anything. */
  get latest(): CoreStatus | undefined {
    return this.#statuses.value;
  }

  /** What was heard from outside: dropped when it is no news, or a bare stop that would hide why the core stopped. */
  report(status: CoreStatus | undefined): void {
    if (!status) return;
    const isBareStop = status instanceof CoreStopped && status.isOrdinary;
    const isOld = isBareStop ? this.latest instanceof CoreStopped : sameValue(status, this.latest);
    if (!isOld) this.#publish(status);
  }

  /** For an operation whose caller waits for the stop: told even when it is no news, but only once since it began. */
  publishStop(stopsBefore: number): void {
    if (this.stops === stopsBefore) this.#publish(new CoreStopped());
  }

  dispose(): void {
    this.#events.unsubscribe();
    this.#reports.unsubscribe();
  }

  #publish(status: CoreStatus) {
    if (status instanceof CoreStopped) this.stops++;
    this.#statuses.next(status);
  }

  /** `hear` tells whether it understood the event. */
  #listen<Name extends "service.status" | "service.alerts">(
    channels: Channels,
    channel: Name,
    hear: (event: Partial<EventChannels[`com.korvane.app/${Name}`]>) => boolean,
  ) {
    this.#events.add(
      channels.events(`com.korvane.app/${channel}`).subscribe({
        next: (event) => {
          if (!hear(Object(event))) logger.warning(`dropped an event of [${channel}]`);
        },
        error: (error) => logger.warning(`[${channel}] is gone`, error),
      }),
    );
  }

  #hearStatus(status: unknown) {
    switch (status) {
      case "stopped":
        this.report(new CoreStopped());
        break;
      case "starting":
        this.report(new CoreStarting());
        break;
      case "stopping":
        this.report(new CoreStopping());
        break;
      case "started":
        if (!this.latest) this.report(new CoreStarting());
        break;
      default:
        return false;
    }
    this.isServiceStarted = status === "started";
    this.#reports.unsubscribe();
    // Only the core knows how its run is doing; what it still says once the service ends is out of date.
    if (this.isServiceStarted) this.#reports = this.#followCore();
    return true;
  }

  #followCore() {
    const reports = this.#background.pipe(
      switchMap((core) => reopened(callStream((signal) => core.watchStatus({}, { signal })))),
    );
    return reports.subscribe((report) => this.report(statusOf(report)));
  }
}
