import type { Translations } from "../../../core/localization/translations.ts";
import { DefaultProxy } from "../../../singbox/model/default_proxy.ts";
import { groupDisplayName } from "../../../singbox/model/outbound_tags.ts";

/** What the widget and its settings say by themselves, in the app's language. */
export function widgetLabels(t: Translations, goal: DefaultProxy) {
  const { common, connection, dialogs, pages } = t;
  const { openApp, tapAgainToStop, actions, config } = pages.homeWidget;
  return {
    profile: common.profile,
    proxy: pages.proxies.activeProxy,
    connect: connection.connect,
    disconnect: connection.disconnect,
    off: connection.tapToConnect,
    connecting: connection.connecting,
    disconnecting: connection.disconnecting,
    on: connection.connected,
    timeout: common.timeout,
    insecure: pages.proxies.insecure.badge,
    addProfile: pages.profiles.add,
    ping: dialogs.proxyInfo.ping,
    g_lowest: groupDisplayName("lowest", t),
    g_balance: DefaultProxy.present(DefaultProxy.balanceGroupMode(goal), t),
    openApp,
    tapAgain: tapAgainToStop,
    ...withPrefix("a_", actions),
    ...withPrefix("c_", config),
  };
}

const withPrefix = (prefix: string, texts: Readonly<Record<string, string>>) =>
  Object.fromEntries(Object.entries(texts).map(([key, text]) => [prefix + key, text]));
