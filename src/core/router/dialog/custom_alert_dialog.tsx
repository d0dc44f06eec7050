import CopyIcon from "@mui/icons-material/ContentCopyRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import { useTranslations } from "../../localization/use_translations.ts";
import type { PresentedError } from "../../model/failure.ts";
import { jsonExporterProvider } from "../../notification/json_exporter.ts";
import { useContainer } from "../../state/react.tsx";
import { AlertDialog } from "../../widget/alert_dialog.tsx";
import type { Close } from "../overlays.ts";

type Props = PresentedError & { close: Close<void> };

/** An error whose text can be copied, for whoever helps with it. */
export default function CustomAlertDialog({ type, message, close }: Props) {
  const { common } = useTranslations();
  const app = useContainer();
  const copy = () => app.read(jsonExporterProvider).copy("the alert", message ? `${type}\n\n${message}` : type);
  return (
    <AlertDialog
      title={message && type}
      actions={
        <>
          <Button startIcon={<CopyIcon />} onClick={copy}>
            {common.addToClipboard}
          </Button>
          <Button autoFocus onClick={() => close()}>
            {common.ok}
          </Button>
        </>
      }
    >
      <Box dir="auto" data-selectable>
        {message || type}
      </Box>
    </AlertDialog>
  );
}
