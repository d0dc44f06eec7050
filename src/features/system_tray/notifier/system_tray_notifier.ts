/*
 * Turns tray icon clicks and menu item keys into actions on the window, the connection, the
 * proxies and the clipboard. An event enters through onTrayEvent, which picks a handler by its
 * kind; a menu click is then split into an item and an argument, and the item selects the action.
 * The notifier keeps no state of its own: the window notifier, the toasts and the platform are
 * read through ref at the moment of use.
 */
import { readTranslations, translationsProvider } from "../../../core/localization/translations_provider.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import {
  type InAppNotificationController,
  inAppNotificationControllerProvider,
} from "../../../core/notification/in_app_notification_controller.ts";
import type { TrayEvent } from "../../../core/platform/desktop.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { goRouterNotiferProvider } from "../../../core/router/go_router_notifer.ts";
import { AsyncNotifier } from "../../../core/state/notifier.ts";
import { asyncNotifierProvider } from "../../../core/state/provider.ts";
import { ServiceMode } from "../../../singbox/model/service_mode.ts";
import {
  type TerminalShell,
  terminalProxyCommand,
  terminalShells,
} from "../../desktop_control/model/terminal_proxy_command.ts";
import {
  localProxyEndpoint,
  selectProxyFromDesktop,
  setServiceModeFromDesktop,
  toggleConnectionFromDesktop,
} from "../../desktop_control/notifier/desktop_actions.ts";
import { selectProfile } from "../../home_widget/notifier/widget_command.ts";
import { proxiesOverviewNotifierProvider } from "../../proxy/notifier/proxies_overview_notifier.ts";
import { type WindowNotifier, windowNotifierProvider } from "../../window/notifier/window_notifier.ts";

const logger = appLogger("SystemTrayNotifier");

/**
 * The keys of the name table double as the list of modes that a menu key's argument is checked
 * against.
 */
const serviceModes = Object.keys(ServiceMode.names) as ServiceMode[];

/** What the tray icon and the items of its menu do. The icon and the menu themselves are the desktop shell's. */
export class SystemTrayNotifier extends AsyncNotifier<void> {
  async build(): Promise<void> {}

  onTrayEvent(event: TrayEvent): Promise<void> {
    switch (event.kind) {
      case "iconMouseDown":
        return this.onTrayIconMouseDown();
      case "iconRightMouseDown":
        return this.onTrayIconRightMouseDown();
      case "menuItemClick":
        // A click that carries no key matches no case in the handler and does nothing.
        return this.onTrayMenuItemClick(event.key ?? "");
    }
  }

  onTrayIconMouseDown(): Promise<void> {
    return this.#window.showOrHide();
  }

  onTrayIconRightMouseDown(): Promise<void> {
    return this.ref.read(platformProvider).desktop.popUpContextMenu();
  }

  async onTrayMenuItemClick(key: string): Promise<void> {
    const { ref } = this;
    // A proxy's tag may have colons of its own.
    const item = key.slice(0, key.indexOf(":") + 1) || key;
    // For example, "proxy:a:b" gives the item "proxy:" and the argument "a:b". For "quit", indexOf
    // returns -1, the slice is empty, and the item falls back to the whole key.
    const argument = key.slice(item.length);
    switch (item) {
      case "dashboard":
        return this.#window.show();
      case "connection":
        await toggleConnectionFromDesktop(ref);
        return;
      case "quit":
        return this.#window.exit();
      case "more-proxies":
        // The route is opened only once the window is shown; if showing it throws, the page stays
        // as it was.
        await this.#window.show();
        return ref.read(goRouterNotiferProvider.notifier).open("/home/proxies");
      case "profile:":
        return selectProfile(ref, argument);
      case "proxy:":
        return this.#selectProxy(argument);
      case "mode:": {
        // An argument that names no known mode is dropped without a message.
        const mode = serviceModes.find((name) => name === argument);
        if (mode) await setServiceModeFromDesktop(ref, mode);
        return;
      }
      case "copy:": {
        const shell = terminalShells.find((name) => name === argument);
        if (shell) await this.#copyProxyCommand(shell);
        return;
      }
    }
  }

  async #selectProxy(tag: string) {
    const { ref } = this;
    const group = await ref.read(proxiesOverviewNotifierProvider.future); // it isn't loaded while no page shows it
    // Without a group there is nothing to select in, so no toast appears. A returned error becomes
    // a toast, while a thrown one goes on to the caller.
    const error = group && (await selectProxyFromDesktop(ref, group.tag, tag));
    if (error) this.#toasts.showErrorToast(readTranslations(ref).pages.proxies.switchFailed);
  }

  async #copyProxyCommand(shell: TerminalShell) {
    const { ref } = this;
    const { common, desktopControl } = await ref.read(translationsProvider.future);
    const endpoint = localProxyEndpoint(ref);
    // No endpoint means no command to build. The window is brought up before the toast, so that
    // the message isn't raised in a hidden window.
    if (!endpoint) {
      await this.#window.show();
      return this.#toasts.showInfoToast(desktopControl.localPortClosed);
    }
    // This covers both building the command and writing it, so a failure of either is logged and
    // shown instead of rejecting the handler.
    try {
      await ref.read(platformProvider).device.writeClipboard(terminalProxyCommand(shell, endpoint));
      this.#toasts.showSuccessToast(desktopControl.proxyCommandCopied);
    } catch (error) {
      logger.warning("error copying the proxy command", error);
      this.#toasts.showErrorToast(common.msg.export.clipboard.failure);
    }
  }

  get #window(): WindowNotifier {
    return this.ref.read(windowNotifierProvider.notifier);
  }

  get #toasts(): InAppNotificationController {
    return this.ref.read(inAppNotificationControllerProvider);
  }
}

export const systemTrayNotifierProvider = asyncNotifierProvider(() => new SystemTrayNotifier());
