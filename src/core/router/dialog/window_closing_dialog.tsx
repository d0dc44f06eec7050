/*
 * Asks whether closing the window should exit the app or only hide the window. If the checkbox is
 * ticked, the chosen action is also written to the `actionAtClose` preference. Hide has the focus
 * when the dialog opens, so confirming by keyboard keeps the app running.
 */
import Button from "@mui/material/Button";
import { useState } from "react";
import { windowNotifierProvider } from "../../../features/window/notifier/window_notifier.ts";
import { useTranslations } from "../../localization/use_translations.ts";
import { Preferences } from "../../preferences/preferences.ts";
import { useWatch } from "../../state/react.tsx";
import { OptionRow } from "../../widget/lists/option_row.tsx";
import { AlertDialog } from "../../widget/sheets/alert_dialog.tsx";
import type { Close } from "../overlays.ts";

export default function WindowClosingDialog({ close }: { close: Close<void> }) {
  const { common, dialogs } = useTranslations();
  const { alertMessage, remember } = dialogs.windowClosing;
  const appWindow = useWatch(windowNotifierProvider.notifier);
  const actionAtClose = useWatch(Preferences.actionAtClose.notifier);
  // Starts unticked, so an answer counts for this time only unless the user asks for more.
  const [isRemembered, setRemembered] = useState(false);
  const exit = () => {
    if (isRemembered) void actionAtClose.update("exit");
    return appWindow.exit();
  };
  // Unlike `exit`, this leaves the app running, so the dialog has to be closed or it would still
  // be there when the window is shown again.
  const hide = () => {
    if (isRemembered) void actionAtClose.update("hide");
    close();
    return appWindow.hide();
  };
  return (
    <AlertDialog
      title={alertMessage}
      actions={
        <>
          <Button onClick={exit}>{common.close}</Button>
          <Button variant="contained" autoFocus onClick={hide}>
            {common.hide}
          </Button>
        </>
      }
    >
      <OptionRow kind="checkbox" label={remember} checked={isRemembered} onClick={() => setRemembered(!isRemembered)} />
    </AlertDialog>
  );
}
