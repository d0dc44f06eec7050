/*
 * Looks for inactive subscriptions, asks the user which to delete, looks again and passes on those
 * still inactive to the profiles notifier. The second look is needed because an update may succeed
 * while the dialog is open.
 */
import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import type { InactiveProfile } from "../model/inactive_profile.ts";
import type { ProfileEntity } from "../model/profile_entity.ts";
import { profilesNotifierProvider } from "./profiles_notifier.ts";

/** Deletes subscriptions that no longer work, as far as the user agrees. */
export async function removeInactiveProfiles(app: ProviderContainer): Promise<void> {
  const inactive = await findInactive(app);
  if (inactive.length === 0) return;
  const question = () => import("../widget/remove_inactive_profiles_dialog.tsx");
  const chosen = await app.read(dialogNotifierProvider)._show(question, { inactive });
  // A dialog closed without a choice deletes nothing.
  if (chosen) await deleteInactive(app, chosen);
}

/** Leaves out those that have recovered while the user was asked. */
export async function deleteInactive(app: ProviderContainer, chosen: readonly ProfileEntity[]): Promise<void> {
  // Compared by id, since the second search may give other objects for the same profiles.
  const inactive = new Set((await findInactive(app)).map(({ profile }) => profile.id));
  const left = chosen.filter(({ id }) => inactive.has(id));
  // deleteProfiles shows a toast even for an empty list, so it isn't called without profiles.
  if (left.length > 0) await app.read(profilesNotifierProvider.notifier).deleteProfiles(left);
}

/** If there are none, the user hears so. */
async function findInactive(app: ProviderContainer): Promise<readonly InactiveProfile[]> {
  const inactive = await app.read(profilesNotifierProvider.notifier).findInactive();
  const { none } = readTranslations(app).pages.profiles.removeInactive;
  // Null means that the profiles couldn't be read. The notifier has told the user already, so this
  // toast is left out, and callers get an empty list.
  if (inactive?.length === 0) app.read(inAppNotificationControllerProvider).showInfoToast(none);
  return inactive ?? [];
}
