/*
 * Turns a protected profile into a normal one by asking for its password in a loop. Each try has
 * one of three outcomes: a failure ends the loop with an error toast, a false value means a wrong
 * password and asks again, and a true value ends it with a success toast.
 */
import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { ErrorPresenter } from "../../../core/model/error_presenter.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { reconnectProvider } from "../../connection/notifier/reconnect.ts";
import { profileLockProvider } from "../data/profile_lock_provider.ts";
import { profileRepositoryProvider } from "../data/profile_repository.ts";

const logger = appLogger("unlockProfile");

/** Asks for the password that the provider gave, until it is right or the user gives up. */
export async function unlockProfile(app: ProviderContainer, id: string): Promise<void> {
  const t = readTranslations(app);
  const { unlockMsg, wrongPassword, unlocked } = t.pages.profiles.protection;
  const toasts = app.read(inAppNotificationControllerProvider);
  const profiles = await app.read(profileRepositoryProvider.future);
  // The first question has no error; each later one says that the password was wrong.
  for (let error: string | undefined; ; error = wrongPassword) {
    const question = { message: unlockMsg, error };
    const password = await app
      .read(dialogNotifierProvider)
      ._show(() => import("../widget/passwords/password_dialog.tsx"), question);
    // Compared with undefined, not by truthiness: an empty password is an answer and goes on to
    // the repository.
    if (password === undefined) return;
    const outcome = await profiles.unlock(id, password);
    if (!outcome.ok) {
      logger.warning("failed to unlock profile", outcome.failure);
      const { type, message } = ErrorPresenter.errorToPair(t, outcome.failure);
      return toasts.showErrorToast(message ?? type);
    }
    if (!outcome.value) continue;
    void app.read(reconnectProvider)();
    // The lock was read while the profile was still protected; without this, listeners would go on
    // seeing the old protection.
    app.invalidate(profileLockProvider(id));
    return toasts.showSuccessToast(unlocked);
  }
}
