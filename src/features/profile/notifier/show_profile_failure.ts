/*
 * Picks a dialog for a failed profile operation by the failure's class and by what it carries,
 * with a general alert for the rest. An invalid configuration that carries a link failure is
 * unwrapped by recursion, so the inner failure decides which dialog opens.
 */
import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { ErrorPresenter } from "../../../core/model/error_presenter.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import type { Ref } from "../../../core/state/ref.ts";
import { ProfileDownloadFailure, type ProfileFailure, ProfileInvalidConfigFailure } from "../model/profile_failure.ts";

/** Explains a failure in the dialog that knows most about it, until the user closes that. */
export function showProfileFailure(ref: Ref, failure: ProfileFailure, title: string): Promise<void> {
  const dialogs = ref.read(dialogNotifierProvider);
  if (failure instanceof ProfileDownloadFailure) return dialogs.showDownloadFailure({ title, failure });
  // This comes before the check of received: a failure that carries both is explained by its link
  // failure.
  if (failure instanceof ProfileInvalidConfigFailure && failure.linkFailure) {
    return showProfileFailure(ref, failure.linkFailure, title);
  }
  if (failure instanceof ProfileInvalidConfigFailure && failure.received) {
    return dialogs.showInvalidProfile({ title, message: failure.message, received: failure.received });
  }
  return dialogs.showCustomAlertFromErr(ErrorPresenter.presentError(readTranslations(ref), failure, title));
}
