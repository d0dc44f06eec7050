import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import type { Ref } from "../../../core/state/element.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";

/** Turning it on takes the user's word for what it means, and the VPN mode. */
export async function setKillSwitchWith(ref: Pick<Ref, "read">, isOn: boolean): Promise<void> {
  if (isOn) {
    const load = () => import("../widget/kill_switch_warning_dialog.tsx");
    if (!(await ref.read(dialogNotifierProvider)._show(load, {}))) return;
    const mode = ref.read(ConfigOptions.serviceMode);
    if (mode !== "tun" && mode !== "router") await ref.read(ConfigOptions.serviceMode.notifier).update("tun");
  }
  await ref.read(ConfigOptions.killSwitch.notifier).update(isOn);
}
