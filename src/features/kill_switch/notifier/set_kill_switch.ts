import WarningIcon from "@mui/icons-material/WarningRounded";
import { createElement } from "react";
import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { provider } from "../../../core/state/provider.ts";
import type { Reader } from "../../../core/state/ref.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { appsAroundVpnProvider } from "./apps_around_vpn.ts";

/**
 * Takes away what blocks traffic outside of the core, if need be with raised rights; whether nothing is left of it.
 * On Android nothing is: the VPN service itself blocks.
 */
export const killSwitchFirewallReleaseProvider = provider(() => async (_elevate: boolean) => true);

/** Turning it on takes the user's word for what it means, and the VPN mode. */
export async function setKillSwitchWith(ref: Reader, isOn: boolean): Promise<void> {
  if (isOn) {
    const load = () => import("../widget/kill_switch_warning_dialog.tsx");
    if (!(await ref.read(dialogNotifierProvider)._show(load, {}))) return;
    const mode = ref.read(ConfigOptions.serviceMode);
    const isVpn = mode === "tun" || mode === "router";
    if (!isVpn && !(await ref.read(ConfigOptions.serviceMode.notifier).update("tun"))) return;
  }
  // What could not be stored still holds, so nothing may be released for it.
  if (!(await ref.read(ConfigOptions.killSwitch.notifier).update(isOn))) return;
  await systemFollows(ref);
  if (!isOn) await releaseFirewall(ref);
}

/** Whether sites and apps may go around the VPN by the user's rules although the kill switch is on; asks before they may. */
export async function setKillSwitchCustomRouting(ref: Reader, isOn: boolean): Promise<void> {
  if (isOn) {
    const { title, msg, confirm } = readTranslations(ref).pages.killSwitch.customRoutingWarning;
    const message = [msg, ref.read(appsAroundVpnProvider)].filter(Boolean).join("\n\n");
    const question = { icon: createElement(WarningIcon), title, message, positiveBtnTxt: confirm };
    if (!(await ref.read(dialogNotifierProvider).showConfirmation(question))) return;
  }
  await ref.read(ConfigOptions.killSwitchCustomRouting.notifier).update(isOn);
}

export async function setKillSwitchAllowLan(ref: Reader, isAllowed: boolean): Promise<void> {
  await ref.read(ConfigOptions.killSwitchAllowLan.notifier).update(isAllowed);
  await systemFollows(ref);
}

const systemFollows = (ref: Reader) =>
  ref
    .read(korvaneCoreServiceProvider)
    .coreInterface.killSwitchChanged(ref.read(ConfigOptions.killSwitch), ref.read(ConfigOptions.killSwitchAllowLan));

async function releaseFirewall(ref: Reader) {
  if (await ref.read(killSwitchFirewallReleaseProvider)(true)) return;
  const { title, msg, ok } = readTranslations(ref).pages.killSwitch.releaseFailed;
  await ref.read(dialogNotifierProvider).showConfirmation({ title, message: msg, positiveBtnTxt: ok });
}
