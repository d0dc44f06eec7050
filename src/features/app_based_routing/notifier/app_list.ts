import { from, map, type Observable, switchMap } from "rxjs";
import { appLogger } from "../../../core/logger/logger.ts";
import type { AppProxyMode } from "../../../core/model/app_proxy_mode.ts";
import { refusedWriteNoticeProvider } from "../../../core/notification/refused_write_notice.ts";
import { AsyncNotifier } from "../../../core/state/notifier.ts";
import { asyncNotifierProvider, family } from "../../../core/state/provider.ts";
import { type AppProxyDao, appProxyDataSourceProvider } from "../data/app_proxy_dao.ts";
import { installedPackagesProvider } from "../data/installed_apps.ts";
import type { AppFlags } from "../model/app_order.ts";
import { appBasedRoutingProvider } from "./app_based_routing.ts";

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
    await this.#attempt(() => this.#dao.updatePkg(this.#mode, pkgName));
  }

  clearAll(): Promise<void> {
    logger.info("Clearing all items");
    return this.ref.read(appBasedRoutingProvider.notifier).clearAll(this.#mode);
  }

  /** Brings back what the user took out of the automatic selection, and answers that; none when it isn't stored. */
  async revertForceDeselection(): Promise<readonly string[] | null> {
    let turnedOff: readonly string[] | null = null;
    await this.#attempt(async () => {
      turnedOff = await this.#dao.revertForceDeselection(this.#mode);
    });
    return turnedOff;
  }

  async forceDeselect(packages: readonly string[]): Promise<void> {
    await this.#attempt(() => this.#dao.forceDeselect(this.#mode, packages));
  }

  #attempt(write: () => Promise<void>): Promise<boolean> {
    return this.ref.read(refusedWriteNoticeProvider).attempt("the app selection", write);
  }

  get #dao(): AppProxyDao {
    return this.ref.read(appProxyDataSourceProvider);
  }
}

export const appListProvider = family((mode: AppProxyMode) =>
  asyncNotifierProvider(() => new AppList(mode), { disposeDelay: 0 }),
);
