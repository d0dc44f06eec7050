import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";
import type { Ref } from "../../../core/state/ref.ts";
import { runningOptionsProvider } from "../../connection/data/running_options.ts";
import { connectionNotifierProvider } from "../../connection/notifier/connection_notifier.ts";
import { serviceRunningProvider } from "../../connection/notifier/service_running.ts";
import { setKillSwitchWith } from "../../kill_switch/notifier/set_kill_switch.ts";
import { ConfigOptions } from "../data/config_options.ts";
import { finishOptions } from "../data/core_options.ts";

/** Tells the owner of a running tunnel when the user's options have changed. */
class ConfigOptionNotifier extends Notifier<void> {
  build(): void {
    const { ref } = this;
    if (!ref.watch(serviceRunningProvider)) return;
    ref.watch(ConfigOptions.singboxConfigOptions, ({ value }) => value);
    // Also while no options can be built.
    ref.watch(ConfigOptions.killSwitch);
    ref.watch(ConfigOptions.killSwitchCustomRouting);
    const timer = setTimeout(() => void apply(ref), 100); // several may change at once
    ref.onDispose(() => clearTimeout(timer));
  }
}

/**
 * A tunnel that goes on without the kill switch must not look as if it had one, nor may one that still lets sites out
 * look as if it kept all in. If the tunnel ends instead, the user's choice stays for the next.
 */
async function apply(ref: Ref) {
  const connection = ref.read(connectionNotifierProvider.notifier);
  let result = await connection.reconnect();
  // What was refused may have been another profile, which has given its place back by now.
  if (!result.ok && ref.isCurrent) result = await connection.reconnect();
  if (result.ok || !ref.isCurrent) return; // another change has come
  if (!connection.staysUp || !ref.read(ConfigOptions.killSwitch)) return;
  const running = ref.read(runningOptionsProvider);
  if (!running?.killSwitch) return setKillSwitchWith(ref, false);
  const isStrict = finishOptions(running.toJson(), false).equals(running);
  if (!isStrict) await ref.read(ConfigOptions.killSwitchCustomRouting.notifier).update(true);
}

export const configOptionNotifierProvider = notifierProvider(() => new ConfigOptionNotifier());
