import { BehaviorSubject } from "rxjs";
import type { CoreAlert } from "../../src/singbox/model/core_status.ts";

const startAlerts: readonly `start-${CoreAlert}`[] = [
  "start-requestVPNPermission",
  "start-requestNotificationPermission",
  "start-emptyConfiguration",
  "start-startCommandServer",
  "start-createService",
  "start-startService",
  "start-alreadyStarted",
  "start-startFailed",
  "start-serviceLost",
  "start-unknown",
];

/** Every way in which the stand-in core can misbehave. */
export const scenarioNames = [
  "gallery",
  "no-answer",
  "few-answer",
  "picked-dead",
  "hop-slow",
  "hop-failed",
  "hop-no-reply",
  "openvpn-password",
  "openvpn-certificate",
  ...startAlerts,
  "start-tun-denied",
  "start-tun-in-use",
  "service-lost",
  "crash",
  "killed",
  "settings-refused",
  "background-settings-refused",
  "reload-refused",
  "restart-refused",
  "stop-slow",
  "stop-hangs",
  "streams-cut",
  "checks-fail",
  "checks-cut",
  "report-empty",
  "suggest-open",
  "suggest-tls",
  "suggest-udp",
  "suggest-dns-tunnel",
  "suggest-captive",
  "suggest-offline",
  "suggest-plain",
  "suggest-unknown",
  "select-refused",
  "select-late",
  "lan-loopback",
  "lan-fails",
  "lan-silent",
  "front-dead",
] as const;

export type ScenarioName = (typeof scenarioNames)[number];

/** The ways in which the stand-in core misbehaves on request, and how fast its time runs. */
export class Scenarios {
  readonly active = new BehaviorSubject<ReadonlySet<string>>(new Set());
  /** Every wait of the core is divided by it. */
  speed = 1;

  has(name: ScenarioName) {
    return this.active.value.has(name);
  }

  /** Switches a scenario on or off; it holds from the next call or start on. */
  turn(name: string, on = true) {
    if (!scenarioNames.some((known) => known === name)) {
      throw new Error(`unknown scenario "${name}"; there are ${scenarioNames.join(", ")}`);
    }
    const active = new Set(this.active.value);
    if (on) active.add(name);
    else active.delete(name);
    this.active.next(active);
  }

  /** Waits for that many of the core's own milliseconds, or until the signal ends the wait. */
  wait(milliseconds: number, signal?: AbortSignal) {
    return new Promise<void>((resolve) => {
      if (signal?.aborted) return resolve();
      const end = () => {
        clearTimeout(timer);
        signal?.removeEventListener("abort", end);
        resolve();
      };
      const timer = setTimeout(end, milliseconds / this.speed);
      signal?.addEventListener("abort", end);
    });
  }
}
