import CopyIcon from "@mui/icons-material/ContentCopyRounded";
import Button from "@mui/material/Button";
import type { ReactNode } from "react";
import { useTranslations } from "../../localization/use_translations.ts";
import { jsonExporterProvider } from "../../notification/json_exporter.ts";
import { useContainer } from "../../state/react.tsx";
import { AlertDialog } from "../../widget/alert_dialog.tsx";
import type { Close } from "../overlays.ts";

interface Props {
  title?: string | undefined;
  /** What is copied. */
  text: string;
  close: Close<void>;
  children: ReactNode;
}

/** What went wrong, to be copied for whoever helps with it. */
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
