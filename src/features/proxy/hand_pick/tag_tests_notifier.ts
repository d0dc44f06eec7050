import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";
import type { OutboundInfo } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { currentRunProvider } from "../notifier/current_run.ts";
import { proxiesOverviewNotifierProvider } from "../notifier/proxies_overview_notifier.ts";
import { runningProxiesProvider } from "../notifier/running_proxies.ts";

/** By tag, when each proxy that is being tested was tested last. */
type PingMarks = ReadonlyMap<string, bigint>;

const speedTestWorkers = 3;
const pingPatience = 30_000;
const speedTestPatience = { toBegin: 4_000, toEnd: 120_000 };

/** Tests single proxies. The core only takes a test on; that it is done shows in the list of proxies. */
export class TagTestsNotifier extends Notifier<PingMarks> {
  #pingTimeout: ReturnType<typeof setTimeout> | undefined;
  #speedTests = new AbortController();

  build(): PingMarks {
    this.ref.onDispose(() => {
      clearTimeout(this.#pingTimeout);
      this.stopSpeedTests();
    });
    return new Map();
  }

  async pingTags(tags: readonly string[], patience = pingPatience): Promise<void> {
    if (tags.length === 0) return;
    const running = this.ref.read(runningProxiesProvider);
    this.state = new Map(tags.map((tag) => [tag, lastTest(running.get(tag))]));
    clearTimeout(this.#pingTimeout);
    const end = () => {
      this.state = new Map();
    };
    const timeout = setTimeout(end, patience);
    this.#pingTimeout = timeout;
    if ((await this.#proxies.urlTestProxies(tags)) || this.#pingTimeout !== timeout) return;
    clearTimeout(timeout);
    end();
  }

  /** A few at a time, in place of those that wait from before; resolves when no test is left to wait for. */
  async speedTestTags(tags: readonly string[]): Promise<void> {
    this.stopSpeedTests();
    this.#speedTests = new AbortController();
    const signal = AbortSignal.any([this.#speedTests.signal, this.ref.read(currentRunProvider)()]);
    const queue = tags.values();
    const work = async () => {
      for (const tag of queue) {
        if (signal.aborted) return;
        await this.#proxies.speedTest(tag);
        await this.#untilTested(tag, signal);
      }
    };
    await Promise.all(Array.from({ length: speedTestWorkers }, work));
  }

  /** Those that are still waiting are forgotten. */
  stopSpeedTests(): void {
    this.#speedTests.abort();
  }

  get #proxies() {
    return this.ref.read(proxiesOverviewNotifierProvider.notifier);
  }

  async #untilTested(tag: string, signal: AbortSignal) {
    const start = performance.now();
    let hasBegun = false;
    while (!signal.aborted) {
      await new Promise((resolve) => setTimeout(resolve, 300));
      const elapsed = performance.now() - start;
      const isUnderWay = isSpeedTested(this.ref.read(runningProxiesProvider).get(tag));
      if (!isUnderWay && (hasBegun || elapsed > speedTestPatience.toBegin)) return;
      if (elapsed > speedTestPatience.toEnd) return;
      hasBegun ||= isUnderWay;
    }
  }
}

export const tagTestsNotifierProvider = notifierProvider(() => new TagTestsNotifier(), { disposeDelay: 0 });

/** Until there is a result that is newer than the mark. */
export const isPinged = (marks: PingMarks, info: OutboundInfo): boolean => marks.get(info.tag) === lastTest(info);

const lastTest = (info?: OutboundInfo) => info?.urlTestTime?.seconds ?? 0n;

const isSpeedTested = (info?: OutboundInfo) =>
  !!info && (info.uploadTesting || info.uploadQueued || info.downloadTesting || info.downloadQueued);
