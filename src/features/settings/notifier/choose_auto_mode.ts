import { Preferences } from "../../../core/preferences/preferences.ts";
import type { Ref } from "../../../core/state/element.ts";
import type { DefaultProxy } from "../../../singbox/model/default_proxy.ts";
import { ConfigOptions } from "../data/config_options.ts";

/** Lets the core pick proxies by this goal, also where the user has picked one by hand since. */
export async function chooseAutoMode(ref: Pick<Ref, "read">, goal: DefaultProxy): Promise<void> {
  await ref.read(Preferences.autoModeSelectPending.notifier).update(true);
  await ref.read(ConfigOptions.defaultProxy.notifier).update(goal);
}
