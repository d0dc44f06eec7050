import UpdateIcon from "@mui/icons-material/SystemUpdateRounded";
import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { AlertDialog } from "../../../core/widget/sheets/alert_dialog.tsx";

export interface OfferedVersions {
  readonly currentVersion: string;
  readonly newVersion: string;
}

/** What a dialog says about a newer version, wherever that comes from. */
export function UpdateOffer({ currentVersion, newVersion, actions }: OfferedVersions & { actions: ReactNode }) {
  const texts = useTranslations().dialogs.newVersion;
  return (
    <AlertDialog icon={<UpdateIcon />} title={texts.title} actions={actions}>
      <Box sx={{ pb: 2 }}>{texts.msg}</Box>
      <VersionLine label={texts.currentVersion} version={currentVersion} />
      <VersionLine label={texts.newVersion} version={newVersion} />
    </AlertDialog>
  );
}

/** Languages that want a colon have it in the label. */
function VersionLine({ label, version }: { label: string; version: string }) {
  return (
    <div>
      {label}{" "}
      <Typography variant="titleSmall" component="bdi" color="textPrimary">
        {version}
      </Typography>
    </div>
  );
}
