import type { Translations } from "../../../core/localization/translations.ts";
import { UnionMember } from "../../../core/utils/union_member.ts";
import type { ConnectionFailure } from "../../../singbox/model/connection_failure.ts";

/** The tunnel's state as the user sees it; its members are told apart by `name` or by class. */
export type ConnectionStatus =
  Disconnected | Connecting | Waiting | NoAvailableProxies | Connected | Disconnecting | HotReloading | NotResponding;

abstract class Status extends UnionMember {
  /** Also the key of its text. */
  abstract override readonly name: ConnectionStatus["name"];

  /** Whether the core runs, even if no proxy answers yet. */
  get isRunning(): boolean {
    return false;
  }

  /** For the log. */
  format(): string {
    return this.name.replace(/[A-Z]/g, " $&").toUpperCase();
  }

  present({ connection }: Translations): string {
    if (this.name === "notResponding") return connection.health.notResponding;
    return this.name === "disconnected" ? connection.tapToConnect : connection[this.name];
  }

  override toString(): string {
    return `ConnectionStatus.${super.toString()}`;
  }
}

abstract class Running extends Status {
  override get isRunning(): boolean {
    return true;
  }
}

/** The failure says why it stopped or did not start; none after an ordinary stop. */
export class Disconnected extends Status {
  readonly name = "disconnected";
  readonly connectionFailure: ConnectionFailure | undefined;

  constructor(connectionFailure?: ConnectionFailure) {
    super();
    this.connectionFailure = connectionFailure;
  }

  override format(): string {
    return this.connectionFailure ? `CONNECTION FAILURE: ${this.connectionFailure}` : super.format();
  }
}

export class Connecting extends Status {
  readonly name = "connecting";
}

/** Looks for the first proxy that answers. */
export class Waiting extends Running {
  readonly name = "waiting";
}

export class NoAvailableProxies extends Running {
  readonly name = "noAvailableProxies";
}

export class Connected extends Running {
  readonly name = "connected";
}

export class Disconnecting extends Status {
  readonly name = "disconnecting";
}

/** Takes over new options or a new configuration while the tunnel stays up. */
export class HotReloading extends Running {
  readonly name = "hotReloading";
}

/** The core hangs in its stop: the tunnel is still there, and nobody knows what it does. */
export class NotResponding extends Running {
  readonly name = "notResponding";
}
