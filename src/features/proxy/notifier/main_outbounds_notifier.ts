import { create } from "@bufbuild/protobuf";
import { defer, filter, map, type Observable, of, tap } from "rxjs";
import { hapticServiceProvider } from "../../../core/haptic/haptic_service.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { AsyncNotifier } from "../../../core/state/notifier.ts";
import { asyncNotifierProvider } from "../../../core/state/provider.ts";
import { coreRestartSignalProvider } from "../../../korvanecore/core_restart_signal.ts";
import {
  type OutboundGroupList,
  OutboundGroupListSchema,
  type OutboundInfo,
  OutboundInfoSchema,
} from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { reopened } from "../../../korvanecore/reopened.ts";
import type { ChainStatus } from "../../../singbox/model/chain_status.ts";
import type { DefaultProxy } from "../../../singbox/model/default_proxy.ts";
import { serviceRunningProvider } from "../../connection/notifier/service_running.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { proxyRepositoryProvider } from "../data/proxy_repository.ts";
import { isValidDelay } from "../model/outbound_info_card.ts";

const logger = appLogger("MainOutboundsNotifier");

/** The groups in use, the main group first; an empty list while the core does not run. */
export class MainOutboundsNotifier extends AsyncNotifier<OutboundGroupList> {
  #wasRunning = false;
  #wasAnswering = false;

  build(): Observable<OutboundGroupList> {
    const { ref } = this;
    ref.watch(coreRestartSignalProvider);
    const isRunning = ref.watch(serviceRunningProvider);
    if (isRunning !== this.#wasRunning) this.#wasAnswering = false;
    this.#wasRunning = isRunning;
    if (!isRunning) return of(create(OutboundGroupListSchema));
    const repository = ref.read(proxyRepositoryProvider);
    return reopened(defer(() => repository.watchActiveProxies())).pipe(
      filter((result) => result.ok),
      map(({ value }) => value),
      tap((list) => {
        this.#feel(list);
        void this.#applyPendingAutoMode(list);
      }),
    );
  }

  /** Lets the core pick proxies by this goal, also where the user has picked one by hand since. */
  async chooseAutoMode(goal: DefaultProxy): Promise<void> {
    // The goal first: a list that comes in between must not spend the choice on the old one.
    await this.ref.read(ConfigOptions.defaultProxy.notifier).update(goal);
    await this.ref.read(Preferences.autoModeSelectPending.notifier).update(true);
    const { value } = this.state;
    if (value) await this.#applyPendingAutoMode(value);
  }

  /** The user feels when the proxy in use begins or ceases to answer. */
  #feel(list: OutboundGroupList) {
    const isAnswering = isValidDelay(activeOutbound(list, this.ref.read(ConfigOptions.chainStatus)).urlTestDelay);
    if (isAnswering === this.#wasAnswering) return;
    this.#wasAnswering = isAnswering;
    const haptics = this.ref.read(hapticServiceProvider);
    void (isAnswering ? haptics.heavyImpact() : haptics.mediumImpact());
    if (!isAnswering) setTimeout(haptics.heavyImpact, 150);
  }

  /** The choice waits for the first list that has a main group, even over a restart of the app. */
  async #applyPendingAutoMode({ items: [main] }: OutboundGroupList) {
    const { ref } = this;
    if (!ref.read(Preferences.autoModeSelectPending) || !main?.tag) return;
    await ref.read(Preferences.autoModeSelectPending.notifier).update(false);
    const target = ref.read(ConfigOptions.defaultProxy) === "lowest" ? "lowest" : "balance";
    if (main.selected === target) return;
    const result = await ref.read(proxyRepositoryProvider).selectProxy(main.tag, target);
    if (!result.ok) logger.info(`auto mode: main group not moved to ${target}`, result.failure);
  }
}

export const mainOutboundsNotifierProvider = asyncNotifierProvider(() => new MainOutboundsNotifier());

/** The outbound that the traffic leaves by: the hop behind the server, else the main group's current member. */
export const activeOutbound = (list: OutboundGroupList, chain: ChainStatus): OutboundInfo =>
  (chain === "extraSecurity" && list.chainHop) || list.items[0]?.items[0] || noOutbound;

const noOutbound = create(OutboundInfoSchema);
