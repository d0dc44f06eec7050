/*
 * Keeps the group that the proxies page shows and carries out what the user does there. Each
 * result of the repository's stream is stored as the last list; from it the shown group is chosen,
 * sorted, and given back the tapped row at its old place. Showing another group takes the same
 * path without waiting for a new list. Requests go to the repository, except a change of proxy,
 * which goes through the main outbounds notifier so that a pick by hand can end a pending goal.
 * Failures are logged and, where a text is given, shown as a toast.
 */
import { defaultIfEmpty, defer, map, type Observable, of, startWith } from "rxjs";
import { hapticServiceProvider } from "../../../core/haptic/haptic_service.ts";
import type { Translations } from "../../../core/localization/translations.ts";
import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { asyncData } from "../../../core/state/async_value.ts";
import { AsyncNotifier } from "../../../core/state/notifier.ts";
import { asyncNotifierProvider } from "../../../core/state/provider.ts";
import type { Result } from "../../../core/utils/result.ts";
import { coreRestartSignalProvider } from "../../../korvanecore/core_restart_signal.ts";
import type { OutboundGroup, OutboundGroupList } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { reopenWithBackoff } from "../../../korvanecore/reopen_with_backoff.ts";
import { isRuleGroupTag } from "../../../singbox/model/outbound_tags.ts";
import { serviceRunningProvider } from "../../connection/notifier/service_running.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { proxiesSortNotifierProvider } from "../data/proxy_list_preferences.ts";
import { type ProxyRepository, proxyRepositoryProvider } from "../data/proxy_repository.ts";
import { fastestProxies, type ProxiesSort, sortOutbounds } from "../model/outbound_order.ts";
import type { ProxyFailure } from "../model/proxy_failure.ts";
import { currentRunProvider } from "./current_run.ts";
import { mainOutboundsNotifierProvider } from "./main_outbounds_notifier.ts";
import { uploadTestBytes } from "./speed_test_size.ts";

const logger = appLogger("ProxiesOverviewNotifier");

/** The group of outbounds that the proxies page shows, in the user's order; none without a running core. */
export class ProxiesOverviewNotifier extends AsyncNotifier<OutboundGroup | null> {
  /** Those that can be shown: the main group, then those of the routing rules. */
  groups: readonly OutboundGroup[] = [];
  /**
   * What the last build was based on. It tells a rebuild after a restart signal, which keeps the
   * remembered state, from one that has to drop it.
   */
  #built: { readonly isRunning: boolean; readonly sort: ProxiesSort } | undefined;
  /**
   * The list as the core sent it, before sorting; undefined after a failure or an empty stream.
   */
  #lastList: OutboundGroupList | undefined;
  /**
   * Undefined stands for the main group.
   */
  #shownTag: string | undefined;
  /** The row that was tapped last stays under the finger while the core is asked, and then while it is selected. */
  #justSelected: { readonly index: number; readonly tag: string; isPending: boolean } | undefined;

  build(): Observable<OutboundGroup | null> {
    const { ref } = this;
    ref.watch(coreRestartSignalProvider);
    const built = { isRunning: ref.watch(serviceRunningProvider), sort: ref.watch(proxiesSortNotifierProvider) };
    // A restart signal leaves both values equal, so the last list, the shown group and the held
    // row outlive it. The first build finds no former values and counts as a change.
    if (built.isRunning !== this.#built?.isRunning || built.sort !== this.#built.sort) {
      this.#built = built;
      this.#lastList = undefined;
      this.#shownTag = undefined;
      this.#justSelected = undefined;
    }
    if (!built.isRunning) return of(null);
    const repository = ref.read(proxyRepositoryProvider);
    // A stream that ends without a word must not leave the page loading.
    const results = defer(() => repository.watchProxies()).pipe(defaultIfEmpty(null));
    const groups = reopenWithBackoff(results, {
      log: { logger, name: "proxies" },
      resetsDelay: (result) => result !== null,
    }).pipe(
      map((result) => {
        if (result?.ok === false) logger.warning("error receiving proxies", result.failure);
        // A failure also drops the list, so the page gets null instead of outdated proxies.
        this.#lastList = result?.ok ? result.value : undefined;
        return this.#shown();
      }),
    );
    // After a restart the remembered list is shown until the new stream brings its first result.
    return this.#lastList ? groups.pipe(startWith(this.#shown())) : groups;
  }

  /** Whoever watches may want to know of another group than the shown one. */
  isSame(): boolean {
    return false;
  }

  get mainGroup(): OutboundGroup | null {
    // The shown group is checked first because the groups field keeps its former content when
    // there is no list.
    return this.#group && (this.groups[0] ?? this.#group);
  }

  showGroup(tag: string): void {
    // Choosing the group that is already shown must not release the held row.
    if (!this.#lastList || tag === this.#group?.tag) return;
    this.#shownTag = tag;
    this.#justSelected = undefined;
    this.state = asyncData(this.#shown());
  }

  async changeProxy(groupTag: string, outboundTag: string): Promise<void> {
    logger.debug(`changing proxy, group: [${groupTag}] - outbound: [${outboundTag}]`);
    if (!this.#group) return;
    // The position in the sorted group on screen, not in the core's list.
    const index = this.#group.items.findIndex(({ tag }) => tag === outboundTag);
    // Kept in a local variable, so that when two taps overlap, the end of the first request does
    // not touch the row of the second.
    const row = { index, tag: outboundTag, isPending: true };
    // An outbound outside the shown group has no row here, and the row held before stays as it is.
    if (index >= 0) this.#justSelected = row;
    await this.#touch();
    const result = await this.ref.read(mainOutboundsNotifierProvider.notifier).select(groupTag, outboundTag);
    // From here on the row is held only while the group has it selected, so after a refusal it
    // goes back to its sorted place with the next list.
    row.isPending = false;
    const isDone = this.#report(result, "error selecting outbound", ({ pages }) => pages.proxies.switchFailed);
    // Read again, because a new list or another group may have arrived during the request.
    const group = this.#group;
    if (!isDone || group?.tag !== groupTag) return;
    // Marks the new selection at once instead of waiting for the core's next list.
    const items = group.items.map((item) => ({ ...item, isSelected: item.tag === outboundTag }));
    this.state = asyncData({ ...group, selected: outboundTag, items });
  }

  /** Tests the delay of a group's members, or of one outbound. */
  async urlTest(tag: string): Promise<void> {
    logger.debug(`testing group: [${tag}]`);
    if (this.state.kind !== "data") return;
    await this.#touch();
    const result = await this.#repository.urlTest(tag);
    this.#report(result, "error testing group", ({ pages }) => pages.proxies.testFailed);
  }

  /** Whether the core took it on. */
  async urlTestProxies(tags: readonly string[]): Promise<boolean> {
    if (tags.length === 0) return false;
    logger.debug(`testing ${tags.length} proxies`);
    if (this.state.kind !== "data") return false;
    await this.#touch();
    const result = await this.#repository.urlTestProxies(tags);
    return this.#report(result, "error testing proxies", ({ pages }) => pages.proxies.testFailed);
  }

  /** Tests the speed of the shown group's proxies, or of the fastest of them where the user has set a limit. */
  async speedTestAll(): Promise<void> {
    const group = this.#group;
    if (!group) return;
    const proxies = group.items.filter(({ isGroup, resting }) => !isGroup && !resting);
    const limit = this.ref.read(ConfigOptions.uploadTestLimit);
    // Zero, or a limit that reaches the number of proxies, means all of them. With three proxies,
    // 20 leads to one test by the group's tag, while 2 leads to a test for each of the two
    // fastest.
    const isLimited = limit >= 1 && limit < proxies.length;
    await this.#speedTests(isLimited ? fastestProxies(proxies, limit) : [group.tag]);
  }

  speedTest(tag: string): Promise<void> {
    return this.#speedTests([tag]);
  }

  async uploadTest(tag: string): Promise<void> {
    await this.#touch();
    const result = await this.#repository.uploadTest(tag, uploadTestBytes(this.ref));
    this.#report(result, "error testing upload", ({ pages }) => pages.proxies.upload.failed);
  }

  async downloadTest(tag: string): Promise<void> {
    await this.#touch();
    // Downloads share the size setting and the failure text of the uploads.
    const result = await this.#repository.downloadTest(tag, uploadTestBytes(this.ref));
    this.#report(result, "error testing download", ({ pages }) => pages.proxies.upload.failed);
  }

  /** Has the core forget all measured speeds; whether it did. */
  async clearSpeedTests(): Promise<boolean> {
    // No text is passed, so a failure is only logged and the caller learns of it from the returned
    // false.
    return this.#report(await this.#repository.clearSpeedTests(), "error clearing the speed tests");
  }

  /** Has the core forget which proxies were in use before. */
  async clearUsedMarks(): Promise<void> {
    const result = await this.#repository.clearUsedMarks();
    this.#report(result, "error clearing the used marks", ({ pages }) => pages.proxies.clearUsedMarksFailed);
  }

  get #group(): OutboundGroup | null {
    return this.state.value ?? null;
  }

  get #repository(): ProxyRepository {
    return this.ref.read(proxyRepositoryProvider);
  }

  /** One after another, in the directions that the user has chosen, until the tunnel stops. */
  async #speedTests(tags: readonly string[]) {
    // Taken once for the whole batch: if the service stops and starts again, this run stays
    // aborted and the remaining tags are skipped.
    const run = this.ref.read(currentRunProvider)();
    const direction = this.ref.read(ConfigOptions.speedTestDirection);
    for (const tag of tags) {
      // With "both", each tag is downloaded first and then uploaded. The run is checked before
      // each test, and a test that the core refuses does not end the batch.
      if (!run.aborted && direction !== "upload") await this.downloadTest(tag);
      if (!run.aborted && direction !== "download") await this.uploadTest(tag);
    }
  }

  #touch() {
    return this.ref.read(hapticServiceProvider).lightImpact();
  }

  /** Whether it went well; if not, the user hears of it when there is a text for it. */
  #report(result: Result<void, ProxyFailure>, complaint: string, text?: (t: Translations) => string): boolean {
    if (result.ok) return true;
    logger.warning(complaint, result.failure);
    if (text) this.ref.read(inAppNotificationControllerProvider).showErrorToast(text(readTranslations(this.ref)));
    return false;
  }

  #shown(): OutboundGroup | null {
    const [main, ...others] = this.#lastList?.items ?? [];
    if (!main) return null;
    // The first group is kept whatever its tag; the others must be selectable and belong to a
    // routing rule.
    this.groups = [main, ...others.filter(({ tag, selectable }) => selectable && isRuleGroupTag(tag))];
    const chosen = this.groups.find(({ tag }) => tag === this.#shownTag);
    // Forgets a group that has vanished, so the page does not jump back to it should it return in
    // a later list.
    if (!chosen) this.#shownTag = undefined;
    return this.#sorted(chosen ?? main);
  }

  #sorted(group: OutboundGroup): OutboundGroup {
    const items = sortOutbounds(group.items, this.#built?.sort ?? "unsorted");
    const held = this.#justSelected;
    // A pending row is held whatever the core reports; afterwards the core's selection has to
    // agree.
    const isHeld = held && (held.isPending || group.selected === held.tag);
    const place = isHeld ? items.findIndex(({ tag }) => tag === held.tag) : -1;
    // The inner splice runs first and takes the row out, then the outer one inserts it. With a e c
    // b and a held at index 2, e c b is left and becomes e c a b. In a list that has become
    // shorter, the row lands at the end.
    if (held && place >= 0) items.splice(held.index, 0, ...items.splice(place, 1));
    return { ...group, items };
  }
}

export const proxiesOverviewNotifierProvider = asyncNotifierProvider(() => new ProxiesOverviewNotifier(), {
  disposeDelay: 15_000,
});
