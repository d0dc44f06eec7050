import ChangedIcon from "@mui/icons-material/GppBadRounded";
import UnknownIcon from "@mui/icons-material/GppMaybeRounded";
import Button from "@mui/material/Button";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import type { Close } from "../../../../core/router/overlays.ts";
import { AlertDialog } from "../../../../core/widget/sheets/alert_dialog.tsx";
import { CodeText } from "../../../../core/widget/text/code_text.tsx";
import { displayFingerprint } from "../../credentials/ovpn_errors.ts";

interface Props {
  /** The server's. */
  name: string;
  fingerprint: string;
  /** The user trusted another certificate before. */
  changed: boolean;
  close: Close<boolean>;
}

export default function TrustCertificateDialog({ name, fingerprint, changed, close }: Props) {
  const { common, pages } = useTranslations();
  const texts = pages.profiles.credentials;
  return (
    <AlertDialog
      icon={changed ? <ChangedIcon color="error" /> : <UnknownIcon />}
      title={texts.trustTitle}
      actions={
        <>
          <Button autoFocus onClick={() => close(false)}>
            {common.cancel}
          </Button>
          <Button onClick={() => close(true)}>{texts.trust}</Button>
        </>
      }
    >
      {changed ? texts.trustChangedMsg({ name }) : texts.trustMsg({ name })}
      <Typography variant="labelLarge" component="h3" sx={{ pt: 2, pb: 1 }}>
        {texts.fingerprint}
      </Typography>
      <CodeText>{displayFingerprint(fingerprint)}</CodeText>
    </AlertDialog>
  );
}
