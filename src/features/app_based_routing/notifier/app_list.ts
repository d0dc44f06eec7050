import { from, map, type Observable, switchMap } from "rxjs";
import { appLogger } from "../../../core/logger/logger.ts";
import type { AppProxyMode } from "../../../core/model/app_proxy_mode.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { AsyncNotifier } from "../../../core/state/notifier.ts";
import { asyncNotifierProvider, family } from "../../../core/state/provider.ts";
import { type AppProxyDao, appProxyDataSourceProvider } from "../data/app_proxy_dao.ts";
import { installedPackagesProvider } from "../data/installed_apps.ts";
import type { AppFlags } from "../model/app_order.ts";
import { autoSelectionIssueProvider } from "./auto_selection_state.ts";

const logger = appLogger("AppList");

export class AppList extends AsyncNotifier<AppFlags> {
  readonly #mode: AppProxyMode;

  constructor(mode: AppProxyMode) {
    super();
    this.#mode = mode;
  }

  build(): Observable<AppFlags> {
    const dao = this.ref.watch(appProxyDataSourceProvider);
    return from(this.ref.watch(installedPackagesProvider.future)).pipe(
      switchMap((installed) => dao.watchFilterForDisplay(this.#mode, installed)),
      map((rows) => new Map(rows.map(({ pkgName, flags }) => [pkgName, flags]))),
    );
  }

  async updatePkg(pkgName: string): Promise<void> {
    logger.info(`Updating ${pkgName} status`);
    await this.#dao.updatePkg(this.#mode, pkgName);
  }

  /** Turns the automatic selection off, too: it would fill the list again. */
  async clearAll(): Promise<void> {
    logger.info("Clearing all items");
    await this.#dao.clearAll(this.#mode);
    await this.ref.read(Preferences.autoAppsSelectionRegion.notifier).update(null);
    this.ref.read(autoSelectionIssueProvider.notifier).update(null);
  }

  /** Brings back what the user took out of the automatic selection. */
  revertForceDeselection(): Promise<void> {
    return this.#dao.revertForceDeselection(this.#mode);
  }

  forceDeselect(packages: readonly string[]): Promise<void> {
    return this.#dao.forceDeselect(this.#mode, packages);
  }

  get #dao(): AppProxyDao {
    return this.ref.read(appProxyDataSourceProvider);
  }
}

export const appListProvider = family((mode: AppProxyMode) =>
  asyncNotifierProvider(() => new AppList(mode), { disposeDelay: 0 }),
);
