import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";
import type { Ref } from "../../../core/state/ref.ts";
import { TaskQueue } from "../../../core/utils/async/task_queue.ts";
import type { SingboxConfigOption } from "../../../singbox/model/singbox_config_option.ts";
import { runningOptionsProvider } from "../../connection/data/running_options.ts";
import { connectionNotifierProvider } from "../../connection/notifier/connection_notifier.ts";
import { serviceRunningProvider } from "../../connection/notifier/service_running.ts";
import { setKillSwitchWith } from "../../kill_switch/notifier/set_kill_switch.ts";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { profileOverride } from "../../profile/data/profile_override.ts";
import { configOptionRepositoryProvider } from "../data/config_option_repository.ts";
import { ConfigOptions } from "../data/config_options.ts";

const logger = appLogger("ConfigOptionNotifier");

/** A reload may fail before the news arrives that the tunnel has ended with it. In milliseconds. */
const statusLag = 1000;

/** Brings changed options to a running tunnel; what was changed while it started, as soon as it runs. */
class ConfigOptionNotifier extends Notifier<void> {
  /** A change is compared with what runs only after the change before it has been applied. */
  readonly #changes = new TaskQueue();
  /** Options that this run has refused are tried again only with the next change. */
  #refused: { readonly wanted: SingboxConfigOption; readonly running: SingboxConfigOption | null } | undefined;

  build(): void {
    const { ref } = this;
    if (!ref.watch(serviceRunningProvider)) return;
    ref.watch(ConfigOptions.singboxConfigOptions, ({ value }) => value);
    ref.watch(ConfigOptions.killSwitch); // also while no options can be built
    const timer = setTimeout(() => this.#changes.run(() => this.#apply(ref)), 100); // several may change at once
    ref.onDispose(() => clearTimeout(timer));
  }

  /** `ref` is that of the build which saw the change; a later build takes the work over. */
  async #apply(ref: Ref) {
    const profile = await ref.read(activeProfileProvider.future);
    if (!profile) return;
    const options = await ref.read(configOptionRepositoryProvider).fullOptionsOverrided(profileOverride(profile));
    if (!ref.isCurrent) return;
    if (!options.ok) {
      // The tunnel goes on with the old ones, which the user has to know.
      logger.warning("the changed options can't be used", options.failure);
      const { type } = options.failure.present(readTranslations(ref));
      ref.read(inAppNotificationControllerProvider).showErrorToast(type);
      return this.#correctKillSwitch(ref);
    }

    const wanted = options.value;
    const running = ref.read(runningOptionsProvider);
    if (this.#refused?.running === running && wanted.equals(this.#refused.wanted)) return this.#correctKillSwitch(ref);
    this.#refused = undefined;
    if (wanted.equals(running)) return;
    const connection = ref.read(connectionNotifierProvider.notifier);
    const isOtherMode = running && (wanted.enableTun !== running.enableTun || wanted.routerMode !== running.routerMode);
    const result = await (isOtherMode ? connection.restart() : connection.reload(profile));
    if (result.ok) return;
    this.#refused = { wanted, running };
    this.#correctKillSwitch(ref);
  }

  /**
   * A tunnel that goes on without the kill switch must not look as if it had one. If the tunnel ends instead, the kill
   * switch stays on for the next.
   */
  #correctKillSwitch(ref: Ref) {
    const timer = setTimeout(() => {
      const isMissing = ref.read(ConfigOptions.killSwitch) && !ref.read(runningOptionsProvider)?.killSwitch;
      if (isMissing && ref.read(connectionNotifierProvider.notifier).staysUp) void setKillSwitchWith(ref, false);
    }, statusLag);
    ref.onDispose(() => clearTimeout(timer));
  }
}

export const configOptionNotifierProvider = notifierProvider(() => new ConfigOptionNotifier());
