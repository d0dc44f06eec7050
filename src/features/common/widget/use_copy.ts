import { useEffect, useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { useContainer } from "../../../core/state/react.tsx";

/** Puts a text on the clipboard; for a moment afterwards the first value says that it is there. */
export function useCopy(): readonly [boolean, (text: string) => Promise<void>] {
  const { clipboard } = useTranslations().common.msg.export;
  const app = useContainer();
  const [copies, setCopies] = useState(0);
  const [isCopied, setCopied] = useState(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: every copy starts the moment anew
  useEffect(() => {
    if (!isCopied) return;
    const timer = setTimeout(() => setCopied(false), 1400);
    return () => clearTimeout(timer);
  }, [isCopied, copies]);
  const copy = async (text: string) => {
    try {
      await app.read(platformProvider).device.writeClipboard(text);
      setCopied(true);
      setCopies((count) => count + 1);
    } catch {
      app.read(inAppNotificationControllerProvider).showErrorToast(clipboard.failure);
    }
  };
  return [isCopied, copy];
}
