import { inAppNotificationControllerProvider } from "../core/notification/in_app_notification_controller.ts";
import { platformProvider } from "../core/platform/platform_provider.ts";
import { provider } from "../core/state/provider.ts";
import { coreRestartSignalProvider } from "./core_restart_signal.ts";
import { KorvaneCoreService } from "./korvane_core_service.ts";

/** What the core puts before addresses of the code host; start-up takes it from the connection options. */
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
