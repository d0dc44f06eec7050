import { PkgFlag } from "../../../core/db/tables.ts";
import type { Region } from "../../../core/localization/region.ts";
import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { type AppProxyMode, appProxyModes } from "../../../core/model/app_proxy_mode.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { refusedWriteNoticeProvider } from "../../../core/notification/refused_write_notice.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import type { Preference } from "../../../core/preferences/preferences_notifier.ts";
import { AsyncNotifier } from "../../../core/state/notifier.ts";
import { asyncNotifierProvider } from "../../../core/state/provider.ts";
import { TaskQueue } from "../../../core/utils/async/task_queue.ts";
import { appReturnsProvider } from "../../../core/utils/device/app_returns.ts";
import { sameValue } from "../../../core/utils/same_value.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { appProxyDataSourceProvider } from "../data/app_proxy_dao.ts";
import { autoSelectionRepoProvider } from "../data/auto_selection_repository.ts";
import { installedPackagesProvider } from "../data/installed_apps.ts";
import { autoSelectionIssueProvider, autoSelectionLoadingProvider } from "./auto_selection_state.ts";

const logger = appLogger("AppBasedRouting");

const day = 86_400_000;

/** The packages that are selected in each mode, as the device reads them. */
export const publishedLists = { include: Preferences.includeApps, exclude: Preferences.excludeApps };

/** Decides which apps go through the VPN. Its service reads their lists from the preferences, also while it runs. */
export class AppBasedRouting extends AsyncNotifier<void> {
  /** Counts the times that the user has ended the automatic selection: a download from before the last one is dropped. */
  #endings = 0;
  /** Storing a list and clearing it take several writes each, which must not mix. */
  readonly #writes = new TaskQueue();

  async build(): Promise<void> {
    const { ref } = this;
    ref.watch(appReturnsProvider); // timers stand still in the background
    const timer = setInterval(() => this.#updateIfDue(), day);
    ref.onDispose(() => clearInterval(timer));
    ref.listen(ConfigOptions.region, () => this.#onRegionChanged());
    const dao = ref.watch(appProxyDataSourceProvider);
    const installed = await ref.watch(installedPackagesProvider.future);
    // The lists have to follow the database even when it takes no more rows.
    await dao.matchAutoPatterns(installed).catch((error) => logger.warning("error matching the patterns", error));
    for (const mode of appProxyModes) {
      const packages = dao.watchActivePackages(mode, this.#knownApps(mode, installed));
      const subscription = packages.subscribe((packages) => this.#publish(mode, packages));
      ref.onDispose(() => subscription.unsubscribe());
    }
    await this.#updateIfDue();
  }

  async setEnabled(enabled: boolean): Promise<void> {
    const { ref } = this;
    if (ref.read(ConfigOptions.nothingGetsOut)) {
      const { offByKillSwitch } = readTranslations(ref).pages.settings.inbound.excludedRanges;
      return ref.read(inAppNotificationControllerProvider).showInfoToast(offByKillSwitch);
    }
    if (!(await this.#store(Preferences.perAppProxyEnabled, enabled))) return;
    const follows = !ref.read(Preferences.autoAppsSelectionOffByUser) && ref.read(ConfigOptions.region) !== "other";
    if (enabled && follows) await this.updateAutoSelection();
  }

  async changeMode(mode: AppProxyMode): Promise<void> {
    const before = this.#mode;
    if (mode === before || !(await this.#store(Preferences.perAppProxyMode, mode))) return;
    this.ref.read(autoSelectionIssueProvider.notifier).update(null);
    if (before && this.#isAutoOn) await this.#endAutoSelection(() => this.#clearAutoSelection(before));
  }

  async setAutoSelection(on: boolean): Promise<void> {
    const mode = this.#mode;
    if (!mode || !(await this.#store(Preferences.autoAppsSelectionOffByUser, !on))) return;
    await (on ? this.updateAutoSelection() : this.#endAutoSelection(() => this.#clearAutoSelection(mode)));
  }

  async updateAutoSelection(): Promise<void> {
    const mode = this.#mode;
    if (mode) await this.#attempt(() => this.#applyAutoSelection(mode));
  }

  /** Turns the automatic selection off, too: it would fill the list again. */
  clearAll(mode: AppProxyMode): Promise<void> {
    return this.#endAutoSelection(async () => {
      await this.ref.read(appProxyDataSourceProvider).clearAll(mode);
      await this.#store(Preferences.autoAppsSelectionRegion, null);
    });
  }

  /** The lists are kept up to date also while the kill switch suspends them. */
  get #mode(): AppProxyMode | null {
    return this.ref.read(Preferences.perAppProxyEnabled) ? this.ref.read(Preferences.perAppProxyMode) : null;
  }

  get #isAutoOn() {
    return this.ref.read(Preferences.autoAppsSelectionRegion) !== null;
  }

  async #updateIfDue() {
    const { ref } = this;
    const mode = this.#mode;
    if (!mode || !this.#isAutoOn) return;
    const lastUpdate = ref.read(Preferences.autoAppsSelectionLastUpdate)?.getTime() ?? 0;
    const isOld = Math.abs(Date.now() - lastUpdate) >= day; // the clock may have been ahead
    // None after the app was killed meanwhile, or had to start with a new database.
    const selected = await ref.read(appProxyDataSourceProvider).getPkgsByFlag(PkgFlag.autoSelection, mode);
    if (!isOld && selected.length > 0) return;
    await this.#applyAutoSelection(mode).catch((error) => logger.warning("error storing the daily update", error));
  }

  #applyAutoSelection(mode: AppProxyMode): Promise<void> {
    return this.ref.read(autoSelectionLoadingProvider.notifier).doAsync(async () => {
      const { ref } = this;
      logger.info("Performing auto selection");
      const region = ref.read(ConfigOptions.region);
      const endings = this.#endings;
      const selection = await ref.read(autoSelectionRepoProvider).getByAppProxyMode(mode, region);
      const installed = await ref.read(installedPackagesProvider.future);
      await this.#writes.run(async () => {
        const isStillWanted =
          this.#endings === endings && this.#mode === mode && ref.read(ConfigOptions.region) === region;
        if (!isStillWanted) return;
        if (selection.result === "success") await this.#storeAutoSelection(mode, region, selection.packages, installed);
        if (selection.result === "notFound") await this.#clearAutoSelection(mode);
        ref.read(autoSelectionIssueProvider.notifier).update(selection.result);
      });
    });
  }

  async #storeAutoSelection(
    mode: AppProxyMode,
    region: Region,
    packages: ReadonlySet<string>,
    installed: ReadonlySet<string>,
  ) {
    const storeRegion = (region: Region | null) =>
      this.ref.read(Preferences.autoAppsSelectionRegion.notifier).update(region, { isQuiet: true });
    const before = this.ref.read(Preferences.autoAppsSelectionRegion);
    const dao = this.ref.read(appProxyDataSourceProvider);
    // A lost database got its apps back from the published lists, which don't tell who selected them.
    const selected = await Promise.all(appProxyModes.map((mode) => dao.getPkgsByFlag(PkgFlag.autoSelection, mode)));
    const takesOver = before !== null && selected.flat().length === 0;
    // Before the apps: were the app killed in between, its next start would see that they are missing.
    if (!(await storeRegion(region))) throw new Error("the device doesn't store the region");
    try {
      await dao.applyAutoSelection(packages, mode, this.#knownApps(mode, installed), { takesOver });
    } catch (error) {
      await storeRegion(before);
      throw error;
    }
    await this.#store(Preferences.autoAppsSelectionLastUpdate, new Date());
  }

  async #endAutoSelection(clear: () => Promise<void>) {
    this.#endings++;
    await this.#attempt(() => this.#writes.run(clear));
    this.ref.read(autoSelectionIssueProvider.notifier).update(null);
  }

  async #clearAutoSelection(mode: AppProxyMode) {
    logger.info("Clearing auto selected");
    await this.ref.read(appProxyDataSourceProvider).clearAutoSelected(mode);
    await this.#store(Preferences.autoAppsSelectionRegion, null);
  }

  async #onRegionChanged() {
    const mode = this.ref.read(Preferences.perAppProxyMode);
    this.ref.read(autoSelectionIssueProvider.notifier).update(null);
    if (this.#isAutoOn) await this.#endAutoSelection(() => this.#clearAutoSelection(mode));
  }

  /** Where the device can't tell its apps, those in the list stay: without them, they would go the wrong way. */
  #knownApps(mode: AppProxyMode, installed: ReadonlySet<string>): ReadonlySet<string> {
    return installed.size > 0 ? installed : new Set(this.ref.read(publishedLists[mode]));
  }

  /** Each start and return of the app brings the lists anew; a full disk has no reason to refuse what it has already. */
  #publish(mode: AppProxyMode, packages: readonly string[]) {
    const list = publishedLists[mode];
    void this.#writes.run(() => sameValue(packages, this.ref.read(list)) || this.#store(list, packages));
  }

  #attempt(write: () => Promise<void>): Promise<boolean> {
    return this.ref.read(refusedWriteNoticeProvider).attempt("the app selection", write);
  }

  #store<T>(preference: Preference<T>, value: T): Promise<boolean> {
    return this.ref.read(preference.notifier).update(value);
  }
}

/** Works as long as the app runs. */
export const appBasedRoutingProvider = asyncNotifierProvider(() => new AppBasedRouting(), { disposeDelay: 0 });
