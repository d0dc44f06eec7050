import UnlockedIcon from "@mui/icons-material/LockOpenRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import type { Close } from "../../../../core/router/overlays.ts";
import { AlertDialog } from "../../../../core/widget/sheets/alert_dialog.tsx";
import { InsecureProxyNote } from "./insecure_proxy_note.tsx";

export default function InsecureProxyDialog({ reason, close }: { reason: string; close: Close<void> }) {
  const { common, pages } = useTranslations();
  return (
    <AlertDialog
      icon={<UnlockedIcon color="error" />}
      title={pages.proxies.insecure.title}
      actions={<Button onClick={() => close()}>{common.close}</Button>}
    >
      <Box sx={{ display: "grid", gap: 1 }}>
        <InsecureProxyNote reason={reason} />
      </Box>
    </AlertDialog>
  );
}
