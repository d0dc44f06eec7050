/*
 * Starts slow loads early and lists the steps that `runSteps` works through before the first page
 * is drawn. `askAhead` doesn't wait for its loads; the steps later await the same provider
 * futures, so the waiting overlaps. Order matters, because `requireValue` throws unless an earlier
 * step has loaded the value: directories come before records, and preferences before analytics and
 * the migration. A step with neither `mayFail` nor `recover` ends start-up when it fails.
 */
import { chainProfileNotifierProvider } from "../../features/chain/notifier/chain_profile_notifier.ts";
import { logPathResolverProvider } from "../../features/log/data/log_path_resolver.ts";
import { activeProfileProvider } from "../../features/profile/data/active_profile.ts";
import { profileRepositoryProvider } from "../../features/profile/data/profile_repository.ts";
import { activeProxyNotifierProvider } from "../../features/proxy/notifier/active_proxy_notifier.ts";
import { korvaneCoreServiceProvider } from "../../korvanecore/korvane_core_service_provider.ts";
import { analyticsControllerProvider, enableAnalytics } from "../crash/analytics_controller.ts";
import { appCrashStore } from "../crash/app_crash_store.ts";
import { dbProvider } from "../db/db_provider.ts";
import { appDirectoriesProvider } from "../directories/app_directories_provider.ts";
import { toolkitTextsProvider } from "../localization/toolkit_texts.ts";
import { translationsProvider } from "../localization/translations_provider.ts";
import { openLogFile } from "../logger/log_file.ts";
import { logRing } from "../logger/log_ring.ts";
import { appInfoProvider } from "../model/app_info_provider.ts";
import { platformProvider } from "../platform/platform_provider.ts";
import { Preferences } from "../preferences/preferences.ts";
import { migratePreferences } from "../preferences/preferences_migration.ts";
import { sharedPreferencesProvider } from "../preferences/shared_preferences.ts";
import { requireValue } from "../state/async_value.ts";
import type { ProviderContainer } from "../state/container.ts";
import { systemColorSchemesProvider } from "../theme/system_color_schemes.ts";
import { PlatformUtils } from "../utils/device/platform_utils.ts";
import { NativeSplash } from "../widget/native_splash.ts";
import type { StartUpStep } from "./run_steps.ts";

/** Asks the device at once for what the steps await one after another. A failure is left to the step that it concerns. */
export function askAhead(app: ProviderContainer): void {
  app.read(korvaneCoreServiceProvider).prepare();
  // All three loads start at once, as nothing is awaited here. Only the database has to wait for
  // the directories.
  const asked = [
    app.read(appDirectoriesProvider.future).then(() => app.read(dbProvider).open()),
    app.read(appInfoProvider.future),
    app.read(sharedPreferencesProvider.future),
  ];
  // This only marks a rejection as handled. The provider's future stays rejected, so the step that
  // awaits it still gets the error.
  for (const answer of asked) answer.catch(() => {});
}

/** What the app needs before its first page, in this order. */
export const startUpSteps: readonly StartUpStep[] = [
  { name: "directories", run: (app) => app.read(appDirectoriesProvider.future) },
  {
    name: "records",
    mayFail: true,
    // The crash store is opened before the log file, so if it fails, the log file isn't opened
    // either, and start-up goes on without both.
    async run(app) {
      const { files } = app.read(platformProvider);
      await appCrashStore.open(files, requireValue(app.read(appDirectoriesProvider)).workingDir);
      await openLogFile(files, app.read(logPathResolverProvider).appFile());
    },
  },
  { name: "app info", run: (app) => app.read(appInfoProvider.future) },
  { name: "form factor", run: (app) => PlatformUtils.readFormFactor(app), mayFail: true },
  { name: "preferences", run: (app) => app.read(sharedPreferencesProvider.future) },
  {
    name: "analytics",
    // `runSteps` calls `isNeeded` outside its `try`, so an error thrown here would end start-up
    // without being logged as a failed step. The preferences step before it must have succeeded.
    isNeeded: (app) => enableAnalytics.read(requireValue(app.read(sharedPreferencesProvider))),
    run: (app) => app.read(analyticsControllerProvider.future),
  },
  {
    name: "preferences migration",
    // This has to stay ahead of the steps that read stored preferences, such as the log buffer
    // size in the next one.
    run: (app) => migratePreferences(requireValue(app.read(sharedPreferencesProvider))),
  },
  {
    name: "logging",
    run(app) {
      logRing.capacity = app.read(Preferences.logBufferSize);
    },
  },
  {
    name: "translations",
    async run(app) {
      await app.read(translationsProvider.future);
      // The theme holds these texts. If they came after the first page, all of it would be styled a second time.
      app.read(toolkitTextsProvider);
    },
  },
  {
    name: "database",
    // `askAhead` may have called `open` already, but its failure was dropped there. Here it is
    // logged and passed to `recover`.
    run: (app) => app.read(dbProvider).open(),
    // The dialog's code is imported only when the database fails to open. Start-up waits for the
    // answer and goes on once the promise resolves; if it rejects, start-up ends.
    recover: async (app, error) => (await import("../db/ask_wipe_db.tsx")).askWipeDb(app, error),
  },
  { name: "profile repository", run: (app) => app.read(profileRepositoryProvider.future) },
  { name: "active profile", run: (app) => app.read(activeProfileProvider.future), mayFail: true, atMost: 1000 },
  {
    name: "chain profile extra security",
    // `atMost` needs `mayFail` beside it, because running out of time counts as a failure. The
    // limits add up: the active profile and the two chain profiles can hold up start-up for 3 ×
    // 1000 ms in all.
    run: (app) => app.read(chainProfileNotifierProvider("extraSecurity").future),
    mayFail: true,
    atMost: 1000,
  },
  {
    name: "chain profile unblocker",
    run: (app) => app.read(chainProfileNotifierProvider("unblocker").future),
    mayFail: true,
    atMost: 1000,
  },
  {
    name: "korvane-core",
    mayFail: true,
    // The proxy in use is followed from then on, whatever the user looks at.
    run: (app) =>
      app
        .read(korvaneCoreServiceProvider)
        .init()
        .finally(() => app.listen(activeProxyNotifierProvider, () => {})),
  },
  {
    name: "android display mode",
    // There is no `atMost` here, so if this returns a promise, start-up waits until it settles.
    run: (app) => app.read(platformProvider).device.requestHighestRefreshRate(),
    mayFail: true,
  },
  { name: "system colors", run: (app) => app.read(systemColorSchemesProvider.future), mayFail: true, atMost: 1000 },
  { name: "logo", run: () => NativeSplash.precacheLogo(), mayFail: true, atMost: 1000 },
];
