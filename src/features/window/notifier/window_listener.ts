/*
 * Translates window events into calls on the window notifier and into shared motion state:
 * seeWindow is told whether the window is out of sight, and windowFocused follows the focus. Size
 * and position changes save the window's state, while focus and restore let the notifier check
 * whether the window is back. A close request is settled by the shown page and the stored
 * preference.
 */
import type { WindowEvent } from "../../../core/platform/desktop.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { goRouterNotiferProvider, shownPage } from "../../../core/router/go_router_notifer.ts";
import { provider } from "../../../core/state/provider.ts";
import type { Ref } from "../../../core/state/ref.ts";
import { seeWindow, windowFocused } from "../../../core/widget/motion/ambient_motion.ts";
import { type WindowNotifier, windowNotifierProvider } from "./window_notifier.ts";

/** What the app does when something happens to its window. */
class WindowListener {
  readonly #ref: Ref;
  #isClosingDialogOpen = false;

  constructor(ref: Ref) {
    this.#ref = ref;
  }

  async onWindowEvent(event: WindowEvent): Promise<void> {
    switch (event) {
      case "close":
        return this.#onWindowClose();
      case "focus":
        seeWindow(false);
        windowFocused.next(true);
        return this.#window.cameBack();
      case "blur":
        return windowFocused.next(false);
      case "minimize":
        return seeWindow(true);
      case "restore":
        seeWindow(false);
        return this.#window.cameBack();
      case "resized":
      case "moved":
      case "maximize":
      case "unmaximize":
        return this.#window.saveWindowState();
    }
  }

  async #onWindowClose() {
    const hasPage = shownPage(this.#ref.read(goRouterNotiferProvider)) !== undefined;
    // Without a shown page the window hides whatever the preference says. A value other than
    // "exit" or "hide" leads to the dialog.
    const action = hasPage ? this.#ref.read(Preferences.actionAtClose) : "hide";
    if (action === "exit") return this.#window.exit();
    if (action === "hide") return this.#window.hide();
    if (this.#isClosingDialogOpen) return;
    // Further close events that reach this point are ignored until the dialog ends. The flag is
    // cleared even if the dialog throws, or it could not open again.
    this.#isClosingDialogOpen = true;
    try {
      await this.#ref.read(dialogNotifierProvider).showWindowClosing();
    } finally {
      this.#isClosingDialogOpen = false;
    }
  }

  get #window(): WindowNotifier {
    return this.#ref.read(windowNotifierProvider.notifier);
  }
}

export const windowListenerProvider = provider((ref) => new WindowListener(ref));
