import { appLogger } from "../../../core/logger/logger.ts";
import type { AppLifecycle } from "../../../core/platform/device.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { appLifecycleProvider } from "../../../core/utils/device/app_lifecycle.ts";
import { seeLifecycle } from "../../../core/widget/motion/ambient_motion.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";

const logger = appLogger("App");

/** The link to the core is up while the app is used, and given up in the background. Returns what ends this. */
export function followAppLifecycle(app: ProviderContainer): () => void {
  let wasAway = true;

  const follow = (state: AppLifecycle | undefined) => {
    seeLifecycle(state ?? null);
    if (!state) return;
    logger.info(`app state: ${state}`);
    if (state === "hidden" || state === "paused") wasAway = true;
    if (state === "paused") void app.read(korvaneCoreServiceProvider).closeFront();
    if (state === "resumed" && wasAway) {
      wasAway = false;
      void app.read(korvaneCoreServiceProvider).init();
    }
  };

  const end = app.listen(appLifecycleProvider, (_, { value }) => follow(value));
  follow(app.read(appLifecycleProvider).value);
  return end;
}
