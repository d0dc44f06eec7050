/*
 * Tells the user that no profile is active and offers a help page, whose address comes from the
 * translations along with its label. Opening the help leaves the dialog open; OK, which has the
 * initial focus, closes it.
 */
import Button from "@mui/material/Button";
import { useTranslations } from "../../localization/use_translations.ts";
import { useContainer } from "../../state/react.tsx";
import { uriUtilsProvider } from "../../utils/device/uri_utils.ts";
import { AlertDialog } from "../../widget/sheets/alert_dialog.tsx";
import type { Close } from "../overlays.ts";

export default function NoActiveProfileDialog({ close }: { close: Close<void> }) {
  const { common, dialogs } = useTranslations();
  const { title, msg, helpBtn } = dialogs.noActiveProfile;
  const app = useContainer();
  return (
    <AlertDialog
      title={title}
      actions={
        <>
          <Button onClick={() => app.read(uriUtilsProvider).tryLaunch(helpBtn.url)}>{helpBtn.label}</Button>
          <Button autoFocus onClick={() => close()}>
            {common.ok}
          </Button>
        </>
      }
    >
      {msg}
    </AlertDialog>
  );
}
