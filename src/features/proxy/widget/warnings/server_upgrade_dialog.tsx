import UpdateIcon from "@mui/icons-material/UpdateRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import type { Close } from "../../../../core/router/overlays.ts";
import { AlertDialog } from "../../../../core/widget/sheets/alert_dialog.tsx";
import type { ServerUpgrade } from "../../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { ServerUpgradeNote } from "./server_upgrade_note.tsx";

interface Props {
  upgrades: readonly ServerUpgrade[];
  close: Close<void>;
}

export default function ServerUpgradeDialog({ upgrades, close }: Props) {
  const { common, pages } = useTranslations();
  return (
    <AlertDialog
      icon={<UpdateIcon color="warning" />}
      title={pages.proxies.serverUpgrade.title}
      actions={<Button onClick={() => close()}>{common.close}</Button>}
    >
      <Box sx={{ display: "grid", gap: 1 }}>
        <ServerUpgradeNote upgrades={upgrades} />
      </Box>
    </AlertDialog>
  );
}
