import { create } from "@bufbuild/protobuf";
import { defer, filter, map, type Observable, of, tap } from "rxjs";
import { hapticServiceProvider } from "../../../core/haptic/haptic_service.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { AsyncNotifier } from "../../../core/state/notifier.ts";
import { asyncNotifierProvider } from "../../../core/state/provider.ts";
import type { Result } from "../../../core/utils/result.ts";
import { coreRestartSignalProvider } from "../../../korvanecore/core_restart_signal.ts";
import {
  type OutboundGroupList,
  OutboundGroupListSchema,
  type OutboundInfo,
  OutboundInfoSchema,
} from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { reopenWithBackoff } from "../../../korvanecore/reopen_with_backoff.ts";
import type { ChainStatus } from "../../../singbox/model/chain_status.ts";
import type { DefaultProxy } from "../../../singbox/model/default_proxy.ts";
import { isRuleGroupTag } from "../../../singbox/model/outbound_tags.ts";
import { runningChainStatusProvider } from "../../connection/data/running_options.ts";
import { serviceRunningProvider } from "../../connection/notifier/service_running.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { proxyRepositoryProvider } from "../data/proxy_repository.ts";
import { isValidDelay } from "../model/outbound_info_card.ts";
import type { ProxyFailure } from "../model/proxy_failure.ts";

const logger = appLogger("MainOutboundsNotifier");

/** The groups in use, the main group first; an empty list while the core does not run. */
export class MainOutboundsNotifier extends AsyncNotifier<OutboundGroupList> {
  #wasRunning = false;
  #wasAnswering = false;
  /** A goal that the core refused is tried again with the next subscription, not with every list. */
  #isAutoModeTried = false;
  /** Settles when the core has been told of the goal. */
  #told = Promise.resolve();

  build(): Observable<OutboundGroupList> {
    const { ref } = this;
    ref.listen(ConfigOptions.defaultProxy, () => this.#followGoal()); // an import or a reset changes it, too
    ref.watch(coreRestartSignalProvider);
    const isRunning = ref.watch(serviceRunningProvider);
    if (isRunning !== this.#wasRunning) this.#wasAnswering = false;
    this.#wasRunning = isRunning;
    if (!isRunning) return of(create(OutboundGroupListSchema));
    const repository = ref.read(proxyRepositoryProvider);
    const lists = defer(() => {
      this.#isAutoModeTried = false;
      return repository.watchActiveProxies().pipe(filter((result) => result.ok));
    });
    return reopenWithBackoff(lists, { log: { logger, name: "active proxy" } }).pipe(
      map(({ value }) => value),
      tap((list) => {
        this.#feel(list);
        void this.#applyPendingAutoMode(list);
      }),
    );
  }

  /** Lets the core pick proxies by this goal, also where the user has picked one by hand since. */
  async chooseAutoMode(goal: DefaultProxy): Promise<void> {
    const isChosenAgain = goal === this.ref.read(ConfigOptions.defaultProxy);
    await this.ref.read(ConfigOptions.defaultProxy.notifier).update(goal);
    if (isChosenAgain) this.#followGoal();
    await this.#told;
  }

  /** Selects what the user picked by hand. In the main group that replaces a goal which is still pending. */
  async select(groupTag: string, outboundTag: string): Promise<Result<void, ProxyFailure>> {
    const result = await this.ref.read(proxyRepositoryProvider).selectProxy(groupTag, outboundTag);
    if (result.ok && !isRuleGroupTag(groupTag)) await this.#clearPendingAutoMode();
    return result;
  }

  /** The user feels when the proxy in use begins or ceases to answer. */
  #feel(list: OutboundGroupList) {
    const isAnswering = isValidDelay(activeOutbound(list, this.ref.read(runningChainStatusProvider)).urlTestDelay);
    if (isAnswering === this.#wasAnswering) return;
    this.#wasAnswering = isAnswering;
    const haptics = this.ref.read(hapticServiceProvider);
    void (isAnswering ? haptics.heavyImpact() : haptics.mediumImpact());
    if (!isAnswering) setTimeout(haptics.heavyImpact, 150);
  }

  #followGoal() {
    const follow = async () => {
      await this.ref.read(Preferences.autoModeSelectPending.notifier).update(true);
      this.#isAutoModeTried = false;
      const { value } = this.state;
      if (value) await this.#applyPendingAutoMode(value);
    };
    this.#told = follow();
  }

  /** The goal stays pending until the main group follows it, even over a restart of the app. */
  async #applyPendingAutoMode({ items: [main] }: OutboundGroupList) {
    const { ref } = this;
    if (!ref.read(Preferences.autoModeSelectPending) || !main?.tag || this.#isAutoModeTried) return;
    this.#isAutoModeTried = true;
    const goal = ref.read(ConfigOptions.defaultProxy);
    const target = goal === "lowest" ? "lowest" : "balance";
    if (main.selected !== target) {
      const result = await ref.read(proxyRepositoryProvider).selectProxy(main.tag, target);
      if (!result.ok) return logger.info(`auto mode: main group not moved to ${target}`, result.failure);
    }
    // The user may have chosen another goal while the core was asked.
    if (goal === ref.read(ConfigOptions.defaultProxy)) await this.#clearPendingAutoMode();
  }

  async #clearPendingAutoMode() {
    const { autoModeSelectPending } = Preferences;
    if (this.ref.read(autoModeSelectPending)) await this.ref.read(autoModeSelectPending.notifier).update(false);
  }
}

export const mainOutboundsNotifierProvider = asyncNotifierProvider(() => new MainOutboundsNotifier());

/** The outbound that the traffic leaves by: the hop behind the server, else the main group's current member. */
export const activeOutbound = (list: OutboundGroupList, chain: ChainStatus): OutboundInfo =>
  (chain === "extraSecurity" && list.chainHop) || list.items[0]?.items[0] || noOutbound;

const noOutbound = create(OutboundInfoSchema);
