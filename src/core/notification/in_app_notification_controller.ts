/*
 * Turns calls for a notice into `Toast` objects on one stream. The public methods set the kind and
 * pass through `#show`, which emits only while the stream has a subscriber.
 */
import { Subject } from "rxjs";
import { appLogger } from "../logger/logger.ts";
import { provider } from "../state/provider.ts";

interface ToastAction {
  readonly label: string;
  readonly onTap: () => void;
}

export interface Toast {
  readonly kind: "info" | "success" | "error";
  readonly message: string;
  readonly action?: ToastAction | undefined;
}

const logger = appLogger("InAppNotificationController");

/** Short notices over the page; `SnackBarHost` shows them. */
export class InAppNotificationController {
  /**
   * A plain Subject stores nothing, so a subscriber gets only the toasts that are sent after it
   * came.
   */
  readonly toasts = new Subject<Toast>();

  showInfoToast(message: string): void {
    this.#show({ kind: "info", message });
  }

  showErrorToast(message: string): void {
    this.#show({ kind: "error", message });
  }

  showSuccessToast(message: string, action?: ToastAction): void {
    this.#show({ kind: "success", message, action });
  }

  #show(toast: Toast) {
    // Without a subscriber `next` would drop the toast silently, so the log gets a warning
    // instead.
    if (this.toasts.observed) this.toasts.next(toast);
    else logger.warning("failed to show notification, the app is not ready yet");
  }
}

export const inAppNotificationControllerProvider = provider(() => new InAppNotificationController());
