/*
 * Watches the lists of main outbounds and asks the user in a dialog when one of them yields a
 * candidate for a deep search. Each list goes through #check, which lets one dialog be open at a
 * time and passes a tag on once until the running state changes. #offer then shows the dialog and
 * acts on the answer: it widens the unblocker's region, starts the search through the repository,
 * or does nothing.
 */
import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";
import type { OutboundGroupList, OutboundInfo } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { PsiphonRegion } from "../../../singbox/model/psiphon_region.ts";
import { runningChainModeProvider, runningChainStatusProvider } from "../../connection/data/running_options.ts";
import { serviceRunningProvider } from "../../connection/notifier/service_running.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { proxyRepositoryProvider } from "../data/proxy_repository.ts";
import { deepSearchCandidate } from "../model/deep_search_candidate.ts";
import { OutboundInfoCard } from "../model/outbound_info_card.ts";
import { currentRunProvider } from "./current_run.ts";
import { mainOutboundsNotifierProvider } from "./main_outbounds_notifier.ts";

const logger = appLogger("DeepSearchPrompt");

/** Offers a search without a time limit when nothing answers, once for each outbound and connection. */
export class DeepSearchPrompt extends Notifier<void> {
  readonly #offered = new Set<string>();
  #isAsking = false;

  build(): void {
    // Any change of the running state empties the set, so the next connection may offer the same
    // tag again.
    this.ref.listen(serviceRunningProvider, () => this.#offered.clear());
    this.ref.listen(mainOutboundsNotifierProvider, (_, { value }) => {
      if (value) void this.#check(value);
    });
  }

  async #check(list: OutboundGroupList) {
    const candidate = deepSearchCandidate(list, this.ref.read(runningChainStatusProvider));
    // A candidate that turns up while another dialog is open is not marked as offered, so a later
    // list can still bring it up.
    if (!candidate || this.#isAsking || this.#offered.has(candidate.tag) || !this.#isRunning) return;
    // Both marks are set before the first await; otherwise a list that arrives while the dialog is
    // open would open a second one.
    this.#offered.add(candidate.tag);
    this.#isAsking = true;
    try {
      await this.#offer(candidate, this.#fixedRegion(candidate, list));
    } finally {
      this.#isAsking = false;
    }
  }

  async #offer(candidate: OutboundInfo, region: PsiphonRegion | undefined) {
    const { ref } = this;
    const { tag } = candidate;
    logger.info(`search of [${tag}] found nothing, offering a deep search${region ? " or any country" : ""}`);
    const t = readTranslations(ref);
    // Taken before the dialog opens, because the user may answer only after this connection has
    // ended.
    const run = ref.read(currentRunProvider)();
    const choice = await ref
      .read(dialogNotifierProvider)
      .showDeepSearch(OutboundInfoCard.name(candidate), region && PsiphonRegion.present(region, t));
    if (choice === "notNow" || run.aborted) return;
    if (choice === "anyRegion") {
      // This answer changes the setting alone and starts no deep search.
      await ref.read(ConfigOptions.unblockerPsiphonRegion.notifier).update("auto");
      return;
    }
    const result = await ref.read(proxyRepositoryProvider).startDeepSearch(tag);
    if (result.ok) return;
    logger.warning("error starting deep search", result.failure);
    ref.read(inAppNotificationControllerProvider).showErrorToast(t.pages.proxies.deepSearch.failed);
  }

  /** The only country that the unblocker's Psiphon hop looks for a server in; none when it may be any. */
  #fixedRegion({ tag }: OutboundInfo, { chainHop }: OutboundGroupList) {
    const { ref } = this;
    const isPsiphon =
      ref.read(runningChainStatusProvider) === "unblocker" && ref.read(runningChainModeProvider) === "psiphon";
    const region = ref.read(ConfigOptions.unblockerPsiphonRegion);
    // The region counts only if the candidate is the chain hop itself, not a member of the main
    // group.
    return isPsiphon && chainHop?.tag === tag && region !== "auto" ? region : undefined;
  }

  get #isRunning(): boolean {
    return this.ref.read(serviceRunningProvider);
  }
}

export const deepSearchPromptProvider = notifierProvider(() => new DeepSearchPrompt());
