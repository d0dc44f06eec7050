/*
 * Starts a check under a fresh random hash, asks every 10 seconds which peers announced it, and
 * publishes them with their location and kind. `start` ends the check before it; one abort signal
 * per check clears the timer and keeps late answers out of the state. Kinds come from the leak
 * test's report, so ticks pass unused while that test runs.
 */
import { appLogger } from "../../../core/logger/logger.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";
import { randomHex } from "../data/leak_test_service.ts";
import { leakTestServiceProvider } from "../data/leak_test_service_provider.ts";
import { classify } from "../model/address_kind.ts";
import type { IpGeo } from "../model/ip_geo.ts";
import { LeakTestReport } from "../model/leak_test_report.ts";
import { TorrentLeakState, type TorrentPeer } from "../model/torrent_leak_state.ts";
import { leakTestNotifierProvider } from "./leak_test_notifier.ts";

const logger = appLogger("TorrentLeakNotifier");
const pollInterval = 10_000;

/** Waits for the user's torrent client to announce itself to a tracker that tells from where. */
export class TorrentLeakNotifier extends Notifier<TorrentLeakState> {
  /**
   * Kept over restarts, so an address is looked up once. Its kind isn't stored, since a new leak
   * test may change it.
   */
  readonly #known = new Map<string, IpGeo>();
  #running: AbortController | undefined;

  build(): TorrentLeakState {
    this.ref.onDispose(() => this.stop());
    return TorrentLeakState.idle;
  }

  start(): void {
    this.stop();
    this.#running = new AbortController();
    const { signal } = this.#running;
    const hash = randomHex();
    this.state = { hash, peers: [], failed: false };
    let isPolling = false;
    // The first question goes out after 10 seconds. A poll that outlasts the interval makes the
    // next ticks pass, so answers can't overtake each other.
    const timer = setInterval(async () => {
      // Until the leak test is over nobody knows whose an address is.
      if (isPolling || this.ref.read(leakTestNotifierProvider).running) return;
      isPolling = true;
      await this.#poll(hash, signal);
      isPolling = false;
    }, pollInterval);
    signal.addEventListener("abort", () => clearInterval(timer));
  }

  stop(): void {
    this.#running?.abort();
  }

  async #poll(hash: string, signal: AbortSignal) {
    try {
      const service = this.ref.read(leakTestServiceProvider);
      const peers: TorrentPeer[] = [];
      for (const { ip, port } of await service.torrentPeers(hash, signal)) {
        const geo = this.#known.get(ip) ?? (await service.lookup(ip, signal));
        signal.throwIfAborted();
        this.#known.set(ip, geo);
        peers.push({ address: { geo, kind: this.#classify(geo) }, port });
      }
      signal.throwIfAborted();
      this.state = { hash, peers, failed: false };
    } catch (error) {
      if (signal.aborted) return;
      logger.debug("torrent check: no answer", error);
      // Peers found earlier stay, and with them the verdict.
      this.state = { ...this.state, failed: true };
    }
  }

  #classify(geo: IpGeo) {
    const { report } = this.ref.read(leakTestNotifierProvider);
    return report ? classify(geo, LeakTestReport.surroundings(report)) : "other";
  }
}

export const torrentLeakNotifierProvider = notifierProvider(() => new TorrentLeakNotifier(), { disposeDelay: 0 });
