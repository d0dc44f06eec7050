import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import type { Preference } from "../../../core/preferences/preferences_notifier.ts";
import { family, provider } from "../../../core/state/provider.ts";
import type { Reader } from "../../../core/state/ref.ts";
import { appBasedRoutingProvider } from "../../app_based_routing/notifier/app_based_routing.ts";
import { turnOnChain } from "../../chain/notifier/turn_on_chain.ts";
import { setKillSwitchWith } from "../../kill_switch/notifier/set_kill_switch.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";

/** Settings that are flipped in one go, by their names in the widget's links. */
export const quickToggles = ["extra", "unblocker", "ipv6", "apps", "lan", "killswitch", "mode"] as const;
export type QuickToggle = (typeof quickToggles)[number];

/** Whether it is on. */
export const quickToggleOn = family((toggle: QuickToggle) =>
  provider((ref): boolean => {
    switch (toggle) {
      case "extra":
        return ref.watch(ConfigOptions.chainStatus) === "extraSecurity";
      case "unblocker":
        return ref.watch(ConfigOptions.chainStatus) === "unblocker";
      case "ipv6":
        return ref.watch(ConfigOptions.ipv6Mode) !== "ipv4Only";
      case "apps":
        return ref.watch(ConfigOptions.perAppProxyModeInUse) !== null;
      case "lan":
        return ref.watch(ConfigOptions.allowConnectionFromLan);
      case "killswitch":
        return ref.watch(ConfigOptions.killSwitch);
      case "mode":
        return !["tun", "router"].includes(ref.watch(ConfigOptions.serviceModeInUse));
    }
  }),
);

export async function flipQuickToggle(ref: Reader, toggle: QuickToggle): Promise<void> {
  const isOn = ref.read(quickToggleOn(toggle));
  const store = async <T>(option: Preference<T>, value: T) => void (await ref.read(option.notifier).update(value));
  switch (toggle) {
    case "extra":
    case "unblocker":
      if (isOn) return store(ConfigOptions.chainStatus, "off");
      await turnOnChain(ref, toggle === "extra" ? "extraSecurity" : "unblocker");
      return;
    case "ipv6":
      return store(ConfigOptions.ipv6Mode, isOn ? "ipv4Only" : "preferIPv4");
    case "apps":
      return ref.read(appBasedRoutingProvider.notifier).setEnabled(!isOn);
    case "lan":
      return store(ConfigOptions.allowConnectionFromLan, !isOn);
    case "killswitch":
      return setKillSwitchWith(ref, !isOn);
    case "mode":
      if (isOn) return store(ConfigOptions.serviceMode, "tun");
      if (!ref.read(ConfigOptions.killSwitch)) return store(ConfigOptions.serviceMode, "proxy");
      ref.read(inAppNotificationControllerProvider).showInfoToast(readTranslations(ref).pages.killSwitch.modeLocked);
  }
}
