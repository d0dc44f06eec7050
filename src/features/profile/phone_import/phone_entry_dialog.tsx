/*
 * Shows a link that came from a phone, along with the address it came from, and asks whether to
 * import it. The dialog adds nothing itself: it only closes with the answer, and acting on that is
 * up to whoever opened it.
 */
import PhoneIcon from "@mui/icons-material/SmartphoneRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import type { Close } from "../../../core/router/overlays.ts";
import { cutAfter } from "../../../core/theme/cut_after.ts";
import { AlertDialog } from "../../../core/widget/sheets/alert_dialog.tsx";
import { CodeText } from "../../../core/widget/text/code_text.tsx";
import type { PhoneEntry } from "./phone_import_server.ts";

interface Props {
  entry: PhoneEntry;
  /**
   * Gets true for import and false for discard.
   */
  close: Close<boolean>;
}

/** Whether to add what somebody has sent. */
export default function PhoneEntryDialog({ entry, close }: Props) {
  const { common, pages } = useTranslations();
  const t = pages.profiles.fromPhone;
  // Import has the focus from the start, so confirming on a remote control or keyboard takes the
  // link without moving to a button first.
  return (
    <AlertDialog
      icon={<PhoneIcon />}
      title={t.received}
      actions={
        <>
          <Button onClick={() => close(false)}>{common.discard}</Button>
          <Button variant="contained" autoFocus onClick={() => close(true)}>
            {common.import}
          </Button>
        </>
      }
    >
      <CodeText>
        <Box sx={sixLines}>{entry.link}</Box>
      </CodeText>
      <Typography variant="bodySmall" color="textSecondary" sx={{ mt: 1 }}>
        {t.from({ address: entry.remoteAddress })}
      </Typography>
    </AlertDialog>
  );
}

/** A whole configuration would be a long way to scroll with a remote control. */
const sixLines = cutAfter(6);
