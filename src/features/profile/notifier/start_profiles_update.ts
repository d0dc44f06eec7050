import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { foregroundProfilesUpdateNotifierProvider } from "./foreground_profiles_update_notifier.ts";
import { profilesUpdateRunProvider } from "./profiles_update_run_notifier.ts";

/** Updates all subscriptions, unless that is going on already, and shows how it goes. */
export async function startProfilesUpdate(app: ProviderContainer): Promise<void> {
  void app.read(foregroundProfilesUpdateNotifierProvider.notifier).trigger();
  await showProfilesUpdate(app);
}

/** Closed before its end, the update goes on in the background. */
export async function showProfilesUpdate(app: ProviderContainer): Promise<void> {
  const run = app.read(profilesUpdateRunProvider.notifier);
  if (run.state?.expanded) return; // two quick taps
  run.setExpanded(true);
  await app.read(dialogNotifierProvider)._show(() => import("../widget/updates/profiles_update_dialog.tsx"), {});
  run.closed();
}
