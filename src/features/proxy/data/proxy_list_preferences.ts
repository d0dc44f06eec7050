import { PreferencesNotifier } from "../../../core/preferences/preferences_notifier.ts";
import { oneOf } from "../../../core/preferences/stored_form.ts";
import { type ProxyFlag, proxyFlags } from "../model/outbound_flag.ts";
import { type ProxiesSort, proxiesSorts } from "../model/outbound_order.ts";

/** Whether a row shows its delay as a number or as the strength of a signal. */
const proxyPingStyles = ["number", "signal"] as const;
type ProxyPingStyle = (typeof proxyPingStyles)[number];

const create = <T extends string>(key: string, defaultValue: T, members: readonly T[]) =>
  PreferencesNotifier.create(key, defaultValue, { form: oneOf(members), isOptimistic: true });

export const proxiesSortNotifierProvider = create<ProxiesSort>("proxies_sort_mode", "delay", proxiesSorts);
export const proxyPingStyleNotifierProvider = create<ProxyPingStyle>("proxies_ping_style", "number", proxyPingStyles);
export const proxyFlagNotifierProvider = create<ProxyFlag>("proxies_flag", "bubble", proxyFlags);
