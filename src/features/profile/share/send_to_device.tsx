/*
 * Offers a button that scans the code on a nearby device and sends the link there. The press leads
 * from the scanner through `sendLinkToTv` to a toast with the outcome. Both waits can outlast the
 * component, so `isShown` is checked after each.
 */
import DevicesIcon from "@mui/icons-material/DevicesRounded";
import Button from "@mui/material/Button";
import { useEffect, useRef } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { useMutation } from "../../../core/utils/async/use_mutation.ts";
import { isAndroidTvProvider } from "../../../core/utils/device/is_android_tv.ts";
import { sendLinkToTv } from "../phone_import/send_link_to_tv.ts";

/** Hands the link to a device nearby that shows a code for it. A TV has no camera to read one. */
export function SendToDevice({ link }: { link: string }) {
  const t = useTranslations().pages.profiles.share.toDevice;
  const app = useContainer();
  const isTv = useWatch(isAndroidTvProvider, ({ value }) => value);
  const sending = useMutation();
  // A ref rather than state, so that a `send` still under way sees the current value instead of
  // that of its render.
  const isShown = useRef(true);
  useEffect(
    () => () => {
      isShown.current = false;
    },
    [],
  );
  // Also hides the button while it is unknown whether this is a TV. It stands below the hooks,
  // which have to run on every render.
  if (isTv !== false) return null;

  const send = async () => {
    const code = await app.read(dialogNotifierProvider).showQrScanner(t.scanHint);
    // No code was scanned, or the component went away in the meantime: nothing is sent.
    if (code === undefined || !isShown.current) return;
    sending.start(async () => {
      const result = await sendLinkToTv(app, code, link);
      // The link has gone out by now; only the toast is left out.
      if (!isShown.current) return;
      const toasts = app.read(inAppNotificationControllerProvider);
      // The other results, `expired`, `busy` and `unreachable`, are themselves the keys of their
      // texts, so a new result needs a translation of that name.
      if (result === "sent") toasts.showSuccessToast(t.sent);
      else toasts.showErrorToast(result === "notTvCode" ? t.notCode : t[result]);
    });
  };
  return (
    <Button
      fullWidth
      variant="tonal"
      startIcon={<DevicesIcon />}
      loading={sending.state.kind === "inProgress"}
      loadingPosition="start"
      onClick={send}
      sx={{ mt: 2 }}
    >
      {t.button}
    </Button>
  );
}
