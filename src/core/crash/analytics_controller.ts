import { platformProvider } from "../platform/platform_provider.ts";
import { PreferencesEntry } from "../preferences/preferences_entry.ts";
import { sharedPreferencesProvider } from "../preferences/shared_preferences.ts";
import { asyncData } from "../state/async_value.ts";
import { AsyncNotifier } from "../state/notifier.ts";
import { asyncNotifierProvider } from "../state/provider.ts";
import { errorReporter } from "./error_reporter.ts";

export const enableAnalytics = new PreferencesEntry("enable_analytics", false);

/** Whether the user lets the app report errors; start-up reads it, which starts the reporter. */
export class AnalyticsController extends AsyncNotifier<boolean> {
  async build(): Promise<boolean> {
    const isEnabled = enableAnalytics.read(await this.ref.watch(sharedPreferencesProvider.future));
    if (isEnabled) this.#startReporter();
    return isEnabled;
  }

  async enableAnalytics(): Promise<void> {
    if (await this.#store(true)) this.#startReporter();
  }

  async disableAnalytics(): Promise<void> {
    errorReporter.stop();
    await this.#store(false);
  }

  #startReporter() {
    errorReporter.start(this.ref.read(platformProvider).network, import.meta.env.VITE_ERROR_REPORT_ENDPOINT ?? "");
  }

  async #store(isEnabled: boolean): Promise<boolean> {
    const isStored = await enableAnalytics.write(await this.ref.read(sharedPreferencesProvider.future), isEnabled);
    if (isStored) this.state = asyncData(isEnabled);
    return isStored;
  }
}

export const analyticsControllerProvider = asyncNotifierProvider(() => new AnalyticsController());
