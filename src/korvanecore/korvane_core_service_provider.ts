import { inAppNotificationControllerProvider } from "../core/notification/in_app_notification_controller.ts";
import { platformProvider } from "../core/platform/platform_provider.ts";
import { provider } from "../core/state/provider.ts";
import { coreRestartSignalProvider } from "./core_restart_signal.ts";
import { KorvaneCoreService } from "./korvane_core_service.ts";

/** Provides the prefix for downloads from the code host. Start-up overrides it with the user's option. */
export const githubProxyProvider = provider(() => "");

export const korvaneCoreServiceProvider = provider((ref) => {
  const service = new KorvaneCoreService({
    platform: ref.read(platformProvider),
    githubProxy: () => ref.read(githubProxyProvider),
    raiseRestartSignal: () => ref.read(coreRestartSignalProvider.notifier).raise(),
    showErrorToast: (text) => ref.read(inAppNotificationControllerProvider).showErrorToast(text),
  });
  ref.onDispose(() => service.dispose());
  return service;
});
