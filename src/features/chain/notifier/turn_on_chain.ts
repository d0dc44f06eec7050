import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import type { Reader } from "../../../core/state/ref.ts";
import type { ChainMode } from "../../../singbox/model/chain_mode.ts";
import type { ChainType } from "../../../singbox/model/chain_type.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";

/** Which option has the engine of a hop. */
export const chainModeOptions = {
  extraSecurity: ConfigOptions.extraSecurityMode,
  unblocker: ConfigOptions.unblockerMode,
};

/** Turns a hop on if the user accepts the terms of its engine, and the other one off; whether it is on. */
export async function turnOnChain(ref: Reader, type: ChainType, mode?: ChainMode): Promise<boolean> {
  const option = chainModeOptions[type];
  const engine = mode ?? ref.read(option);
  if (!(await ref.read(dialogNotifierProvider).askChainConsent(engine))) {
    const { warp, psiphon } = readTranslations(ref).errors;
    const { missingLicense } = engine === "warp" ? warp : psiphon;
    ref.read(inAppNotificationControllerProvider).showErrorToast(missingLicense);
    return false;
  }
  // The engine first: a running tunnel must not start the hop on another one, whose terms nobody has seen.
  return (await ref.read(option.notifier).update(engine)) && ref.read(ConfigOptions.chainStatus.notifier).update(type);
}

/** Leaves the other hop as it is. */
export async function turnOffChain(ref: Reader, type: ChainType): Promise<void> {
  if (ref.read(ConfigOptions.chainStatus) === type) await ref.read(ConfigOptions.chainStatus.notifier).update("off");
}
