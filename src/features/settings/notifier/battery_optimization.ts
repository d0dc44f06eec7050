import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { AsyncNotifier } from "../../../core/state/notifier.ts";
import { asyncNotifierProvider } from "../../../core/state/provider.ts";
import { appLifecycleProvider } from "../../../core/utils/device/app_lifecycle.ts";

/** Whether Android may hold the app back to save battery; no when it doesn't say. */
class BatteryOptimization extends AsyncNotifier<boolean> {
  async build(): Promise<boolean> {
    this.ref.watch(appLifecycleProvider, ({ value }) => value === "resumed"); // the user may have been in its settings
    return (await this.#invoke("is_ignoring_battery_optimizations")) === false;
  }

  /** Has Android ask the user to let the app run freely. */
  async requestIgnore(): Promise<void> {
    await this.#invoke("request_ignore_battery_optimizations");
    this.ref.invalidate(batteryOptimizationProvider);
  }

  #invoke(method: "is_ignoring_battery_optimizations" | "request_ignore_battery_optimizations") {
    const { channels } = this.ref.read(platformProvider);
    return channels.invoke("com.korvane.app/platform", method).catch(() => null);
  }
}

export const batteryOptimizationProvider = asyncNotifierProvider(() => new BatteryOptimization(), { disposeDelay: 0 });
