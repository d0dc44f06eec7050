import type { CoreAlert } from "../../src/singbox/model/core_status.ts";
import type { Scenarios } from "./scenarios.ts";

/** Where the app's files lie; the core touches nothing outside of them. */
export interface CoreDirectories {
  readonly baseDir: string;
  readonly workingDir: string;
  readonly tempDir: string;
}

export interface CoreLogLine {
  readonly type: "core" | "service" | "config" | "singbox";
  readonly level: "trace" | "debug" | "info" | "warn" | "error" | "fatal" | "panic";
  readonly message: string;
}

/** What the calls of one core instance share. */
export interface CoreContext {
  readonly directories: CoreDirectories;
  readonly scenarios: Scenarios;
  /** The options that ChangeKorvaneSettings brought last, as they came; empty before. */
  readonly settings: { current: Record<string, unknown> };
  log(line: CoreLogLine): void;
}

/** How the background core tells the VPN service that its run ended by itself or was refused. */
export type RunEnded = (alert: CoreAlert, message?: string) => void;
