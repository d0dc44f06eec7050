/*
 * Shows a whole shared text, however long, and offers to copy it. For display the text is cut into
 * pieces of up to 2,000 characters, plus the white space at a cut, which `whenSeen` lets the
 * browser skip while they are out of sight. Copying uses the uncut text.
 */
import CopyIcon from "@mui/icons-material/ContentCopyRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { jsonExporterProvider } from "../../../core/notification/json_exporter.ts";
import type { Close } from "../../../core/router/overlays.ts";
import { useContainer } from "../../../core/state/react.tsx";
import { AlertDialog } from "../../../core/widget/sheets/alert_dialog.tsx";

/** Cut where there is white space, so that the browser lays out only the pieces in sight. */
const pieces = /.{1,2000}(?:\s|$)|.{1,2000}/gsu;

export default function FullTextDialog({ text, close }: { text: string; close: Close<void> }) {
  const { common, pages } = useTranslations();
  const app = useContainer();
  const copy = async () => {
    // Stays open when copying fails, so that the user can try again or select the text by hand.
    if (await app.read(jsonExporterProvider).copy("a shared text", text)) close();
  };
  return (
    <AlertDialog
      title={pages.profiles.share.mode.fullText}
      actions={
        <>
          <Button onClick={() => close()}>{common.close}</Button>
          <Button autoFocus variant="contained" startIcon={<CopyIcon />} onClick={copy}>
            {pages.profiles.share.copy}
          </Button>
        </>
      }
    >
      <Box dir="auto" data-selectable sx={{ typography: "bodyMedium", whiteSpace: "pre-wrap", "& > *": whenSeen }}>
        {text.match(pieces)?.map((piece, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the text doesn't change
          <div key={index}>{piece}</div>
        ))}
      </Box>
    </AlertDialog>
  );
}

/**
 * The 800 pixels stand in for the height of a piece not yet rendered, which keeps the scroll bar
 * usable; afterwards the browser remembers the real height.
 */
const whenSeen = { contentVisibility: "auto", containIntrinsicSize: "auto 800px" };
