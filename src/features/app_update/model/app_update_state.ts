import { UnionMember } from "../../../core/utils/union_member.ts";

/** A newer version that the update check has found. */
export interface RemoteVersionEntity {
  readonly version: string;
  /** The page from which it can be downloaded. */
  readonly url: string;
}

/** What the update check has reported. */
export type AppUpdateState =
  AppUpdateStateInitial | AppUpdateStateNotAvailable | AppUpdateStateAvailable | AppUpdateStateError;

abstract class State extends UnionMember {
  override toString(): string {
    return `AppUpdateState.${super.toString()}`;
  }
}

export class AppUpdateStateInitial extends State {
  readonly name = "initial";
}

/** The running version is the newest. */
export class AppUpdateStateNotAvailable extends State {
  readonly name = "notAvailable";
}

export class AppUpdateStateAvailable extends State {
  /** "ignored" is a version that the user has turned down before. */
  readonly name: "available" | "ignored";
  readonly newVersion: RemoteVersionEntity;

  constructor(name: "available" | "ignored", newVersion: RemoteVersionEntity) {
    super();
    this.name = name;
    this.newVersion = newVersion;
  }
}

export class AppUpdateStateError extends State {
  readonly name = "error";
  readonly error: unknown;

  constructor(error: unknown) {
    super();
    this.error = error;
  }
}
