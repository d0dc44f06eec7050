import { appLogger } from "../../../core/logger/logger.ts";
import { appInfoProvider } from "../../../core/model/app_info_provider.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { errorText } from "../../../korvanecore/rpc_texts.ts";
import { type CrashExcerpt, type CrashReport, crashRecordsProvider } from "../data/crash_records.ts";
import { crashToOffer, isOld, seenKeyOf } from "./crash_to_offer.ts";

export interface OfferedCrash {
  readonly name: string;
  readonly excerpt: CrashExcerpt | null;
}

const logger = appLogger("CrashReport");

/** Asks the user, once for each crash, whether to report it; the state is the crash that they are asked about now. */
export class CrashReportNotifier extends Notifier<OfferedCrash | null> {
  #versionSince = 0;

  build(): OfferedCrash | null {
    const { coreCrashes } = this.ref.read(korvaneCoreServiceProvider).coreInterface;
    const suspicions = coreCrashes.subscribe(() => this.#checkAfterCrash());
    this.ref.onDispose(() => suspicions.unsubscribe());
    void this.#checkOnStart();
    return null;
  }

  async #checkOnStart() {
    if (!this.ref.read(Preferences.introCompleted)) return;
    await this.#dropStaleCrashes();
    const ofApp = await this.ref.read(crashRecordsProvider).appCrashReports();
    for (let tries = 0; tries < 3; tries++) {
      try {
        return await this.#offer([...(await this.#crashesOfCore()), ...ofApp]);
      } catch (error) {
        logger.debug(`crash reports not available yet: ${errorText(error)}`);
        await new Promise((resolve) => setTimeout(resolve, 3000));
      }
    }
    await this.#offer(ofApp);
  }

  async #checkAfterCrash() {
    if (!this.ref.read(Preferences.introCompleted)) return;
    try {
      await this.#offer(await this.#crashesOfCore());
    } catch (error) {
      logger.debug(`crash reports not available after the crash: ${errorText(error)}`);
    }
  }

  #crashesOfCore() {
    return this.ref.read(korvaneCoreServiceProvider).listCrashReports();
  }

  /** What an older version left behind can't be mended any more. */
  async #dropStaleCrashes() {
    const records = this.ref.read(crashRecordsProvider);
    const { version, buildNumber } = await this.ref.read(appInfoProvider.future);
    const runs = `${version}+${buildNumber}`;
    const isNewVersion = runs !== this.ref.read(Preferences.crashReportsVersion);
    const old = async () => (await records.appCrashReports()).filter(isOld).map(({ name }) => name);
    for (const name of isNewVersion ? await records.appCrashFiles() : await old()) {
      await records.removeAppCrash(name).catch(() => {});
    }
    if (!isNewVersion) return;
    this.#versionSince = Date.now();
    await this.ref.read(Preferences.crashReportsVersion.notifier).update(runs);
  }

  async #offer(reports: readonly CrashReport[]) {
    if (this.state) return; // one at a time
    const report = crashToOffer(reports, {
      key: this.ref.read(Preferences.lastSeenCrashReport),
      at: this.ref.read(Preferences.lastSeenCrashAt),
      versionSince: this.#versionSince,
    });
    if (!report) return;
    const { name, source, crashedAt } = report;
    this.state = { name, excerpt: null };
    try {
      const excerpt = await this.ref.read(crashRecordsProvider).readCrashExcerpt(report);
      this.state = { name, excerpt };
      logger.info(`new crash report ${name} (${source}), asking to send it`);
      if (excerpt) logger.warning(`${source}/${name}: ${excerpt.title}\n${excerpt.text}`);
      await this.ref.read(Preferences.lastSeenCrashReport.notifier).update(seenKeyOf(report));
      // Without a time, those before it would be offered again.
      if (crashedAt) await this.ref.read(Preferences.lastSeenCrashAt.notifier).update(crashedAt);
      await this.ref.read(dialogNotifierProvider).showCrashReport();
    } finally {
      this.state = null;
    }
  }
}

export const crashReportNotifierProvider = notifierProvider(() => new CrashReportNotifier());
