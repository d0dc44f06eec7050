import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { provider } from "../../../core/state/provider.ts";
import type { Ref } from "../../../core/state/ref.ts";
import { connectionRepositoryProvider } from "../../connection/data/connection_repository.ts";
import { connectionNotifierProvider } from "../../connection/notifier/connection_notifier.ts";
import { serviceRunningProvider } from "../../connection/notifier/service_running.ts";
import { setKillSwitchWith } from "../../kill_switch/notifier/set_kill_switch.ts";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { profileOverride } from "../../profile/data/profile_override.ts";
import { configOptionRepositoryProvider } from "../data/config_option_repository.ts";
import { ConfigOptions } from "../data/config_options.ts";

const logger = appLogger("ConfigOptionNotifier");

/** Brings changed options to a running tunnel; what was changed while it started, as soon as it runs. */
export const configOptionNotifierProvider = provider((ref) => {
  if (!ref.watch(serviceRunningProvider)) return;
  ref.watch(ConfigOptions.singboxConfigOptions, ({ value }) => value);
  const timer = setTimeout(async () => {
    await applyOptions(ref);
    await correctKillSwitch(ref);
  }, 100); // several may change at once
  ref.onDispose(() => clearTimeout(timer));
});

async function applyOptions(ref: Ref) {
  const profile = await ref.read(activeProfileProvider.future);
  if (!profile) return;
  const options = await ref.read(configOptionRepositoryProvider).fullOptionsOverrided(profileOverride(profile));
  if (!ref.isCurrent) return;
  if (!options.ok) {
    // The tunnel goes on with the old ones, which the user has to know.
    logger.warning("the changed options can't be used", options.failure);
    const { type } = options.failure.present(readTranslations(ref));
    return ref.read(inAppNotificationControllerProvider).showErrorToast(type);
  }

  const repository = ref.read(connectionRepositoryProvider);
  repository.lastOptions ??= options.value; // the tunnel ran before the app was opened
  const { lastOptions } = repository;
  if (options.value.equals(lastOptions)) return;
  const connection = ref.read(connectionNotifierProvider.notifier);
  const isSameTunnel =
    options.value.enableTun === lastOptions.enableTun && options.value.routerMode === lastOptions.routerMode;
  await (isSameTunnel ? connection.reconnect(profile) : connection.restart());
}

/** A kill switch that the running tunnel refused protects nobody, and must not look as if it did. */
async function correctKillSwitch(ref: Ref) {
  const { lastOptions } = ref.read(connectionRepositoryProvider);
  const isMissing = ref.read(ConfigOptions.killSwitch) && lastOptions?.killSwitch === false;
  if (isMissing && ref.isCurrent) await setKillSwitchWith(ref, false);
}
