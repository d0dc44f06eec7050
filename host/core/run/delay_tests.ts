import { create } from "@bufbuild/protobuf";
import { timestampFromMs } from "@bufbuild/protobuf/wkt";
import { IpInfoSchema, Status } from "../../../src/korvanecore/generated/kcore/outbounds_pb.ts";
import type { Scenarios } from "../scenarios.ts";
import { faultOf } from "./faults.ts";
import { awakeProxies, candidates, foundEnough, keepsTop, type Settings } from "./keep_top.ts";
import { noAnswer, type Outbounds, type RunProxy } from "./outbounds.ts";

/** How long a proxy that does not answer is waited for, in milliseconds. */
const patience = 900;

export class DelayTests {
  readonly #outbounds: Outbounds;
  readonly #scenarios: Scenarios;
  /** Those of the present run; newer ones hold from the next on. */
  #settings: Settings = {};
  readonly #counts = new WeakMap<RunProxy, number>();

  constructor(outbounds: Outbounds, scenarios: Scenarios) {
    this.#outbounds = outbounds;
    this.#scenarios = scenarios;
  }

  /** Tests the proxies of a new run. */
  async begin(settings: Settings, signal: AbortSignal) {
    this.#settings = settings;
    await this.#scenarios.wait(1000, signal);
    await this.#pick(signal);
  }

  /** Those that stay awake are picked anew when none of them answers any more, or none did when they were picked. */
  async test(proxies: readonly RunProxy[], signal: AbortSignal) {
    const outbounds = this.#outbounds;
    const answered = outbounds.anyAnswers;
    await this.#testAll(proxies, signal);
    if (signal.aborted || outbounds.isPicking || !keepsTop(this.#settings)) return;
    if (answered && outbounds.anyAnswers) return;
    outbounds.wakeAll();
    await this.#pick(signal);
  }

  /** Tests the candidates; then only those that the options want to keep stay awake. */
  async #pick(signal: AbortSignal) {
    const settings = this.#settings;
    const proxies = candidates(this.#outbounds.proxies, settings);
    const share = Math.max(20, Math.ceil(proxies.length / 12)); // to be watched, however many there are
    for (let start = 0; start < proxies.length && !foundEnough(proxies, settings); start += share) {
      await this.#testAll(proxies.slice(start, start + share), signal);
    }
    if (!signal.aborted) this.#outbounds.keepAwake(awakeProxies(this.#outbounds.proxies, settings));
  }

  async #testAll(proxies: readonly RunProxy[], signal: AbortSignal) {
    await Promise.all(proxies.map((proxy) => this.#test(proxy, signal)));
  }

  async #test(proxy: RunProxy, signal: AbortSignal) {
    const { info, facts } = proxy;
    const fault = faultOf(proxy, this.#outbounds, this.#scenarios);
    const count = this.#counts.get(proxy) ?? 0;
    this.#counts.set(proxy, count + 1);
    const delay = facts.delay(count);
    await this.#scenarios.wait(fault ? patience : delay, signal);
    if (signal.aborted) return;
    // The app tells a new result from the old one by its second.
    const last = Number(info.urlTestTime?.seconds ?? 0) * 1000;
    const urlTestTime = timestampFromMs(Math.max(Date.now(), last + 1000));
    this.#outbounds.update(
      info,
      fault
        ? { ...fault, urlTestTime, urlTestDelay: noAnswer, sortDelay: noAnswer }
        : {
            urlTestTime,
            urlTestDelay: delay,
            sortDelay: delay,
            ipinfo: create(IpInfoSchema, facts.exit),
            status: Status.READY,
            error: "",
          },
    );
  }
}
