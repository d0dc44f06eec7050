import CopyIcon from "@mui/icons-material/ContentCopyRounded";
import Button from "@mui/material/Button";
import type { ReactNode } from "react";
import { useTranslations } from "../../localization/use_translations.ts";
import { jsonExporterProvider } from "../../notification/json_exporter.ts";
import { useContainer } from "../../state/react.tsx";
import { AlertDialog } from "../../widget/sheets/alert_dialog.tsx";
import type { Close } from "../overlays.ts";

interface Props {
  title?: string | undefined;
  /** The text that the copy button puts on the clipboard. */
  text: string;
  close: Close<void>;
  children: ReactNode;
}

/** Shows an error with a button that copies it, so that the user can pass it on when asking for help. */
export function CopyableAlert({ title, text, close, children }: Props) {
  const { common } = useTranslations();
  const app = useContainer();
  return (
    <AlertDialog
      title={title}
      actions={
        <>
          <Button startIcon={<CopyIcon />} onClick={() => app.read(jsonExporterProvider).copy("the alert", text)}>
            {common.addToClipboard}
          </Button>
          <Button autoFocus onClick={() => close()}>
            {common.ok}
          </Button>
        </>
      }
    >
      {children}
    </AlertDialog>
  );
}
