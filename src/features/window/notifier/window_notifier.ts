import { appLogger } from "../../../core/logger/logger.ts";
import type { Desktop } from "../../../core/platform/desktop.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { AsyncNotifier } from "../../../core/state/notifier.ts";
import { asyncNotifierProvider } from "../../../core/state/provider.ts";
import { withTimeout } from "../../../core/utils/async/with_timeout.ts";
import { seeWindow } from "../../../core/widget/motion/ambient_motion.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { connectionNotifierProvider } from "../../connection/notifier/connection_notifier.ts";

const logger = appLogger("WindowNotifier");

const stopTimeout = 2000;

/** Shows, hides and closes the app's window on a desktop. */
export class WindowNotifier extends AsyncNotifier<void> {
  /** The window was minimised in place of being hidden, because the app stays in the dock. */
  #isParked = false;

  async build(): Promise<void> {}

  async show(): Promise<void> {
    seeWindow(false);
    this.#isParked = false;
    await this.#desktop.show();
    if (await this.#desktop.isMinimized()) await this.#desktop.restore();
    await this.#desktop.focus();
  }

  async hide(): Promise<void> {
    seeWindow(true);
    if (!this.ref.read(Preferences.keepInDock)) return this.#desktop.hide();
    const wasVisible = await this.#desktop.isVisible();
    this.#isParked = true;
    await this.#desktop.minimize();
    if (!wasVisible) await this.#desktop.show(); // a hidden window has no place in the dock
  }

  async showOrHide(): Promise<void> {
    const isAway = !(await this.#desktop.isVisible()) || this.#isParked || (await this.#desktop.isMinimized());
    await (isAway ? this.show() : this.hide());
  }

  /** The user may have brought the window back from the dock themselves. */
  async cameBack(): Promise<void> {
    if (!(await this.#desktop.isMinimized())) this.#isParked = false;
  }

  /** The stored size and position are the last ones that the window had while it was not maximised. */
  async saveWindowState(): Promise<void> {
    const { ref } = this;
    if (await this.#desktop.isMaximized()) {
      await ref.read(Preferences.windowMaximized.notifier).update(true);
      return;
    }
    const size = await this.#desktop.getSize();
    const position = await this.#desktop.getPosition();
    await ref.read(Preferences.windowMaximized.notifier).update(false);
    await ref.read(Preferences.windowSize.notifier).update(size);
    await ref.read(Preferences.windowPosition.notifier).update(position);
  }

  /** Stops the tunnel and ends the app, also when the tunnel or the core doesn't stop. */
  async exit(): Promise<void> {
    const { ref } = this;
    const stop = ref.read(connectionNotifierProvider.notifier).abortConnection();
    await withTimeout(stop, stopTimeout, "the tunnel did not stop in time").catch((error) =>
      logger.warning("error aborting connection on quit", error),
    );
    const { coreInterface } = ref.read(korvaneCoreServiceProvider);
    await coreInterface.quit().catch((error) => logger.warning("error stopping the core on quit", error));
    await this.#desktop.destroyTray().catch((error) => logger.warning("error removing the tray icon on quit", error));
    await this.#desktop.destroy();
  }

  get #desktop(): Desktop {
    return this.ref.read(platformProvider).desktop;
  }
}

export const windowNotifierProvider = asyncNotifierProvider(() => new WindowNotifier());
