import { BehaviorSubject, filter, type Observable, Subscription, skip, switchMap } from "rxjs";
import { infraLogger } from "../core/logger/logger.ts";
import type { EventChannels } from "../core/platform/channel_table.ts";
import type { Channels } from "../core/platform/channels.ts";
import { sameValue } from "../core/utils/same_value.ts";
import { CoreStarting, type CoreStatus, CoreStopped, CoreStopping, coreAlertOf } from "../singbox/model/core_status.ts";
import { callStream } from "./call_stream.ts";
import type { CoreClient } from "./core_interface/core_interface.ts";
import { statusOf } from "./core_report.ts";
import { reopenWithBackoff } from "./reopen_with_backoff.ts";

const logger = infraLogger("CoreStatuses");

/** Merges the status events of the platform host and the reports of the core into one stream. */
export class CoreStatuses {
  readonly #statuses = new BehaviorSubject<CoreStatus | undefined>(undefined);
  /** Emits the latest status, if there is one, and every later one. */
  readonly all = this.#statuses.pipe(filter((status) => status !== undefined));
  /** Emits only the statuses that are published after subscribing. */
  readonly changes = this.#statuses.pipe(
    skip(1),
    filter((status) => status !== undefined),
  );
  /** Counts the published stops. An operation reads it when it begins and passes it to `publishStop`. */
  stops = 0;
  /** Counts the stops that the host was asked for, also from outside of the app. */
  askedStops = 0;
  /** True while the host reports the service as started, which means that the background core answers. */
  isServiceStarted = false;

  readonly #bgClients: Observable<CoreClient>;
  readonly #events = new Subscription();
  #reports = new Subscription();

  /** `bgClients` emits the background core's client as soon as there is one, and again whenever it is replaced. */
  constructor(channels: Channels, bgClients: Observable<CoreClient>) {
    this.#bgClients = bgClients;
    this.#listen(channels, "service.status", ({ status }) => this.#onServiceStatus(status));
    this.#listen(channels, "service.alerts", ({ alert, message }) => {
      if (typeof alert !== "string") return false;
      this.#reports.unsubscribe(); // an alert ends the service, and the core's own report would lack the reason
      this.report(new CoreStopped(coreAlertOf(alert), typeof message === "string" && message ? message : undefined));
      return true;
    });
  }

  /** The latest status is undefined until the first one is published. */
  get latest(): CoreStatus | undefined {
    return this.#statuses.value;
  }

  /** Publishes a status, unless it repeats the latest one or is a plain stop that would hide why the core stopped. */
  report(status: CoreStatus | undefined): void {
    if (!status) return;
    const isBareStop = status instanceof CoreStopped && status.isOrdinary;
    const isDuplicate = isBareStop ? this.latest instanceof CoreStopped : sameValue(status, this.latest);
    if (!isDuplicate) this.#publish(status);
  }

  /**
   * Publishes a stop for a caller that waits for one, even if the core was stopped already. It does nothing if a stop
   * has been published since the caller read `stopsBefore` from `stops`.
   */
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

  /** `onEvent` returns false for an event that it doesn't understand, which is then logged. */
  #listen<Name extends "service.status" | "service.alerts">(
    channels: Channels,
    channel: Name,
    onEvent: (event: Partial<EventChannels[`com.korvane.app/${Name}`]>) => boolean,
  ) {
    this.#events.add(
      channels.events(`com.korvane.app/${channel}`).subscribe({
        next: (event) => {
          if (!onEvent(Object(event))) logger.warning(`dropped an event of [${channel}]`);
        },
        error: (error) => logger.warning(`[${channel}] is gone`, error),
      }),
    );
  }

  #onServiceStatus(status: unknown) {
    switch (status) {
      case "stopped":
        this.report(new CoreStopped());
        break;
      case "starting":
        this.report(new CoreStarting());
        break;
      case "stopping":
        this.askedStops++;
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
    // Only the core knows the state of its run, but its reports are outdated once the service ends.
    if (this.isServiceStarted) this.#reports = this.#followCore();
    return true;
  }

  #followCore() {
    const reports = this.#bgClients.pipe(
      switchMap((core) => reopenWithBackoff(callStream((signal) => core.watchStatus({}, { signal })))),
    );
    return reports.subscribe((report) => this.report(statusOf(report)));
  }
}
