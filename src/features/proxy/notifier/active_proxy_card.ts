/*
 * Builds the card from the main outbounds and the running chain's status and mode. While a hop is
 * connecting, it also measures how long that has lasted and has itself rebuilt at set times. Any
 * other step of the hop ends the measuring.
 */
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";
import { runningChainModeProvider, runningChainStatusProvider } from "../../connection/data/running_options.ts";
import { ActiveProxyCardData, hopFailedAfter, hopSlowAfter } from "../model/active_proxy_card_data.ts";
import { mainOutboundsNotifierProvider } from "./main_outbounds_notifier.ts";

/** The way of the traffic now; none while the core does not run. */
export class ActiveProxyCard extends Notifier<ActiveProxyCardData | null> {
  /**
   * Outlives a single build, so that a new list from the core does not restart the wait; only
   * another status or mode does, or a hop that has stopped connecting.
   */
  #connectingSince: { readonly hop: string; readonly time: number } | undefined;

  build(): ActiveProxyCardData | null {
    const { ref } = this;
    const list = ref.watch(mainOutboundsNotifierProvider, ({ value }) => value);
    const status = ref.watch(runningChainStatusProvider);
    const mode = ref.watch(runningChainModeProvider);
    const data = list ? ActiveProxyCardData.from(list, status, mode) : null;
    if (data?.hopStep !== "connecting") {
      this.#connectingSince = undefined;
      return data;
    }
    const hop = `${status}/${mode}`;
    if (this.#connectingSince?.hop !== hop) this.#connectingSince = { hop, time: performance.now() };
    const elapsed = performance.now() - this.#connectingSince.time;
    // The times have to rise, since the first one still ahead is taken. With looks at 15 000 and
    // 60 000 ms, a build at 15 000 sets the next timer to 45 000.
    const nextLook = [hopSlowAfter, hopFailedAfter].find((time) => time > elapsed);
    if (nextLook) {
      // A hop that hangs sends no news.
      const timer = setTimeout(() => ref.invalidate(activeProxyCardProvider), nextLook - elapsed);
      ref.onDispose(() => clearTimeout(timer));
    }
    return ActiveProxyCardData.hopWaited(data, elapsed);
  }
}

export const activeProxyCardProvider = notifierProvider(() => new ActiveProxyCard());
