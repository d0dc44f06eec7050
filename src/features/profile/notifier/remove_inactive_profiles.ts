import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import type { ProfileEntity } from "../model/profile_entity.ts";
import { profilesNotifierProvider } from "./profiles_notifier.ts";

/** Deletes subscriptions that no longer work, as far as the user agrees. */
export async function removeInactiveProfiles(app: ProviderContainer): Promise<void> {
  const profiles = app.read(profilesNotifierProvider.notifier);
  const inactive = await profiles.findInactive();
  if (!inactive) return;
  if (inactive.length === 0) {
    const { none } = readTranslations(app).pages.profiles.removeInactive;
    return app.read(inAppNotificationControllerProvider).showInfoToast(none);
  }
  const question = () => import("../widget/remove_inactive_profiles_dialog.tsx");
  const chosen = await app.read(dialogNotifierProvider)._show(question, { inactive });
  if (chosen) await deleteInactive(app, chosen);
}

/** Leaves out those that have recovered while the user was asked. */
export async function deleteInactive(app: ProviderContainer, chosen: readonly ProfileEntity[]): Promise<void> {
  const profiles = app.read(profilesNotifierProvider.notifier);
  const inactive = new Set((await profiles.findInactive())?.map(({ profile }) => profile.id));
  await profiles.deleteProfiles(chosen.filter(({ id }) => inactive.has(id)));
}
