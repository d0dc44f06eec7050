/*
 * Queues speed tests and shows their progress by changing the proxies' infos through Outbounds,
 * which tells the lists. Uploads and downloads share one chain of promises, so a test starts when
 * the one added before it has ended.
 */
import type { Scenarios } from "../scenarios.ts";
import { faultOf } from "./faults.ts";
import type { Outbounds, RunProxy } from "./outbounds.ts";

const fields = {
  upload: { queued: "uploadQueued", testing: "uploadTesting", speed: "uploadSpeed", cached: "uploadSpeedCached" },
  download: {
    queued: "downloadQueued",
    testing: "downloadTesting",
    speed: "downloadSpeed",
    cached: "downloadSpeedCached",
  },
} as const;

/** Speed tests run one at a time, or they would measure each other. */
export class SpeedTests {
  readonly #outbounds: Outbounds;
  readonly #scenarios: Scenarios;
  #last: Promise<void> = Promise.resolve();

  constructor(outbounds: Outbounds, scenarios: Scenarios) {
    this.#outbounds = outbounds;
    this.#scenarios = scenarios;
  }

  add(proxies: readonly RunProxy[], direction: "upload" | "download", signal: AbortSignal) {
    const { queued, testing } = fields[direction];
    for (const proxy of proxies) {
      // A proxy that already waits or runs in this direction isn't queued twice; the other
      // direction has flags of its own.
      if (proxy.info[queued] || proxy.info[testing]) continue;
      this.#outbounds.update(proxy.info, { [queued]: true });
      this.#last = this.#last.then(() => this.#test(proxy, direction, signal));
    }
  }

  async #test(proxy: RunProxy, direction: "upload" | "download", signal: AbortSignal) {
    if (signal.aborted) return;
    const { queued, testing, speed, cached } = fields[direction];
    this.#outbounds.update(proxy.info, { [queued]: false, [testing]: true });
    await this.#scenarios.wait(2000, signal);
    if (signal.aborted) return;
    // Faults are looked up after the wait, so what holds at the end of the test decides; -1 then
    // takes the place of a speed.
    const result = faultOf(proxy, this.#outbounds, this.#scenarios) ? -1n : proxy.facts[speed];
    // The speed is now measured in this run, no longer recalled from an earlier one.
    this.#outbounds.update(proxy.info, { [testing]: false, [speed]: result, [cached]: false });
  }
}
