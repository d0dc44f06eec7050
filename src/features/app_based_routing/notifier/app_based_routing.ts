import { appLogger } from "../../../core/logger/logger.ts";
import { type AppProxyMode, appProxyModes } from "../../../core/model/app_proxy_mode.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import type { Preference } from "../../../core/preferences/preferences_notifier.ts";
import { AsyncNotifier } from "../../../core/state/notifier.ts";
import { asyncNotifierProvider } from "../../../core/state/provider.ts";
import { appReturnsProvider } from "../../../core/utils/app_returns.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { appProxyDataSourceProvider } from "../data/app_proxy_dao.ts";
import { autoSelectionRepoProvider } from "../data/auto_selection_repository.ts";
import { installedPackagesProvider } from "../data/installed_apps.ts";
import { PkgFlag } from "../model/pkg_flag.ts";
import { autoSelectionIssueProvider, autoSelectionLoadingProvider } from "./auto_selection_state.ts";

const logger = appLogger("AppBasedRouting");

const day = 86_400_000;

/** The packages that are selected in each mode, as the device reads them. */
export const publishedLists = { include: Preferences.includeApps, exclude: Preferences.excludeApps };

/** Decides which apps go through the VPN. Its service reads their lists from the preferences, also while it runs. */
export class AppBasedRouting extends AsyncNotifier<void> {
  async build(): Promise<void> {
    const { ref } = this;
    ref.watch(appReturnsProvider); // timers stand still in the background
    const timer = setInterval(() => this.#updateIfDue(), day);
    ref.onDispose(() => clearInterval(timer));
    ref.listen(ConfigOptions.region, () => this.#onRegionChanged());
    const dao = ref.watch(appProxyDataSourceProvider);
    const installed = await ref.watch(installedPackagesProvider.future);
    await dao.matchAutoPatterns(installed);
    for (const mode of appProxyModes) {
      const list = publishedLists[mode];
      // Where the device can't tell its apps, those in the lists stay: without them, they would go the wrong way.
      const known = installed.size > 0 ? installed : new Set(ref.read(list));
      const packages = dao.watchActivePackages(mode, known);
      const subscription = packages.subscribe((packages) => ref.read(list.notifier).update(packages));
      ref.onDispose(() => subscription.unsubscribe());
    }
    await this.#updateIfDue();
  }

  async setEnabled(enabled: boolean): Promise<void> {
    const { ref } = this;
    await this.#store(Preferences.perAppProxyEnabled, enabled);
    const follows = !ref.read(Preferences.autoAppsSelectionOffByUser) && ref.read(ConfigOptions.region) !== "other";
    if (enabled && follows) await this.#applyAutoSelection(ref.read(Preferences.perAppProxyMode));
  }

  async changeMode(mode: AppProxyMode): Promise<void> {
    const before = this.#mode;
    if (mode === before) return;
    await this.#store(Preferences.perAppProxyMode, mode);
    this.ref.read(autoSelectionIssueProvider.notifier).update(null);
    if (before && this.#isAutoOn) await this.#clearAutoSelection(before);
  }

  async setAutoSelection(on: boolean): Promise<void> {
    const mode = this.#mode;
    if (!mode) return;
    await this.#store(Preferences.autoAppsSelectionOffByUser, !on);
    if (on) return this.#applyAutoSelection(mode);
    await this.#clearAutoSelection(mode);
    this.ref.read(autoSelectionIssueProvider.notifier).update(null);
  }

  async updateAutoSelection(): Promise<void> {
    if (this.#mode) await this.#applyAutoSelection(this.#mode);
  }

  get #mode() {
    return this.ref.read(Preferences.perAppProxyModeInUse);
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
    if (isOld || selected.length === 0) await this.#applyAutoSelection(mode);
  }

  #applyAutoSelection(mode: AppProxyMode): Promise<void> {
    return this.ref.read(autoSelectionLoadingProvider.notifier).doAsync(async () => {
      const { ref } = this;
      logger.info("Performing auto selection");
      const region = ref.read(ConfigOptions.region);
      const selection = await ref.read(autoSelectionRepoProvider).getByAppProxyMode(mode, region);
      const installed = await ref.read(installedPackagesProvider.future);
      const isStillWanted = ref.read(ConfigOptions.region) === region && ref.read(Preferences.perAppProxyMode) === mode;
      if (!isStillWanted) return;
      if (selection.result === "success") {
        // Before the apps: were the app killed in between, its next start would see that they are missing.
        await this.#store(Preferences.autoAppsSelectionRegion, region);
        await ref.read(appProxyDataSourceProvider).applyAutoSelection(selection.packages, mode, installed);
        await this.#store(Preferences.autoAppsSelectionLastUpdate, new Date());
      }
      if (selection.result === "notFound") await this.#clearAutoSelection(mode);
      ref.read(autoSelectionIssueProvider.notifier).update(selection.result);
    });
  }

  async #clearAutoSelection(mode: AppProxyMode) {
    logger.info("Clearing auto selected");
    await this.ref.read(appProxyDataSourceProvider).clearAutoSelected(mode);
    await this.#store(Preferences.autoAppsSelectionRegion, null);
  }

  async #onRegionChanged() {
    this.ref.read(autoSelectionIssueProvider.notifier).update(null);
    if (this.#isAutoOn) await this.#clearAutoSelection(this.ref.read(Preferences.perAppProxyMode));
  }

  async #store<T>(preference: Preference<T>, value: T) {
    await this.ref.read(preference.notifier).update(value);
  }
}

/** Works as long as the app runs. */
export const appBasedRoutingProvider = asyncNotifierProvider(() => new AppBasedRouting(), { disposeDelay: 0 });
