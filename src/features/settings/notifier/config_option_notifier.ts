import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";
import type { Ref } from "../../../core/state/ref.ts";
import { runningOptionsProvider } from "../../connection/data/running_options.ts";
import { connectionNotifierProvider } from "../../connection/notifier/connection_notifier.ts";
import { serviceRunningProvider } from "../../connection/notifier/service_running.ts";
import { setKillSwitchWith } from "../../kill_switch/notifier/set_kill_switch.ts";
import { ConfigOptions } from "../data/config_options.ts";

/** Tells the owner of a running tunnel when the user's options have changed. */
class ConfigOptionNotifier extends Notifier<void> {
  build(): void {
    const { ref } = this;
    if (!ref.watch(serviceRunningProvider)) return;
    ref.watch(ConfigOptions.singboxConfigOptions, ({ value }) => value);
    ref.watch(ConfigOptions.killSwitch); // also while no options can be built
    const timer = setTimeout(() => void apply(ref), 100); // several may change at once
    ref.onDispose(() => clearTimeout(timer));
  }
}

/**
 * A tunnel that goes on without the kill switch must not look as if it had one. If the tunnel ends instead, the kill
 * switch stays on for the next.
 */
async function apply(ref: Ref) {
  const connection = ref.read(connectionNotifierProvider.notifier);
  const result = await connection.reconnect();
  if (result.ok || !ref.isCurrent) return; // another change has come
  const isMissing = ref.read(ConfigOptions.killSwitch) && !ref.read(runningOptionsProvider)?.killSwitch;
  if (isMissing && connection.staysUp) await setKillSwitchWith(ref, false);
}

export const configOptionNotifierProvider = notifierProvider(() => new ConfigOptionNotifier());
