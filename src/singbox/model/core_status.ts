import { UnionMember } from "../../core/utils/union_member.ts";
import {
  type ConnectionFailure,
  InvalidConfig,
  MissingNotificationPermission,
  MissingVpnPermission,
  ServiceLost,
  UnexpectedConnectionFailure,
} from "./connection_failure.ts";

/** Why the core or its service stopped. */
const coreAlerts = [
  "requestVPNPermission",
  "requestNotificationPermission",
  "emptyConfiguration",
  "startCommandServer",
  "createService",
  "startService",
  "alreadyStarted",
  "startFailed",
  "serviceLost",
  "unknown",
] as const;

export type CoreAlert = (typeof coreAlerts)[number];

/** An alert by its name; those of a newer host are unknown. */
export const coreAlertOf = (name: unknown): CoreAlert => coreAlerts.find((alert) => alert === name) ?? "unknown";

/** The core's state as the app sees it. */
export type CoreStatus =
  CoreStopped | CoreStarting | CoreWaiting | CoreNoAvailableProxies | CoreStarted | CoreStopping | CoreHotReloading;

abstract class Status extends UnionMember {
  /** The failure behind a stop; none for an ordinary one. */
  getCoreAlert(): ConnectionFailure | undefined {
    return undefined;
  }
}

/** With an alert or a message when nobody asked for the stop. */
export class CoreStopped extends Status {
  readonly name = "CoreStopped";
  readonly alert: CoreAlert | undefined;
  readonly message: string | undefined;

  constructor(alert?: CoreAlert, message?: string) {
    super();
    this.alert = alert;
    this.message = message;
  }

  /** Whether it needs no explanation. */
  get isOrdinary(): boolean {
    return !this.alert && !this.message;
  }

  override getCoreAlert(): ConnectionFailure | undefined {
    const { alert, message } = this;
    switch (alert) {
      case undefined:
      case "unknown":
        return undefined;
      case "emptyConfiguration":
        return new InvalidConfig(message);
      case "requestNotificationPermission":
        return new MissingNotificationPermission(message);
      case "requestVPNPermission":
        return new MissingVpnPermission(message);
      case "serviceLost":
        return new ServiceLost(message);
      default:
        return new UnexpectedConnectionFailure(message ? `${alert} - ${message}` : alert);
    }
  }
}

/** Its service starts, or it waits to be told what to run. */
export class CoreStarting extends Status {
  readonly name = "CoreStarting";
}

/** Runs, and has not found a proxy that answers yet. */
export class CoreWaiting extends Status {
  readonly name = "CoreWaiting";
}

/** Runs, and no proxy answers. */
export class CoreNoAvailableProxies extends Status {
  readonly name = "CoreNoAvailableProxies";
}

export class CoreStarted extends Status {
  readonly name = "CoreStarted";
}

export class CoreStopping extends Status {
  readonly name = "CoreStopping";
}

/** Takes over new options or a new configuration while the tunnel stays up. */
export class CoreHotReloading extends Status {
  readonly name = "CoreHotReloading";
}
