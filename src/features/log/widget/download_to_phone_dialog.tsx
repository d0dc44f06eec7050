import CheckIcon from "@mui/icons-material/CheckCircleRounded";
import PhoneIcon from "@mui/icons-material/SmartphoneRounded";
import Button from "@mui/material/Button";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import type { Close } from "../../../core/router/overlays.ts";
import { useListen, useWatch } from "../../../core/state/react.tsx";
import { AlertDialog } from "../../../core/widget/sheets/alert_dialog.tsx";
import { LanSiteCode } from "../../common/widget/lan_site_code.tsx";
import { fileName, lanFileServerProvider } from "../data/lan_file_server.ts";

interface Props {
  /** The file's path. */
  path: string;
  onDownloaded: () => void;
  close: Close<void>;
}

/** How a TV, which has nobody to share a file with, hands it to its user's phone. */
export default function DownloadToPhoneDialog({ path, onDownloaded, close }: Props) {
  const { common, pages } = useTranslations();
  const t = pages.logs.toPhone;
  const server = lanFileServerProvider(path);
  const site = useWatch(server);
  useListen(server, (_, { value }) => value?.isDownloaded && onDownloaded());
  return (
    <AlertDialog
      icon={<PhoneIcon />}
      title={t.title}
      actions={
        <Button autoFocus onClick={() => close()}>
          {common.close}
        </Button>
      }
    >
      <LanSiteCode size={220} site={site} texts={{ ...t, scan: t.scan({ name: fileName(path) }) }}>
        {site.value?.isDownloaded && (
          <Typography role="status" sx={{ display: "flex", gap: 1, color: "success.main" }}>
            <CheckIcon />
            {t.downloaded}
          </Typography>
        )}
      </LanSiteCode>
    </AlertDialog>
  );
}
