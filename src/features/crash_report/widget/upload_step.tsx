import CheckIcon from "@mui/icons-material/CheckCircleRounded";
import UploadIcon from "@mui/icons-material/CloudUploadOutlined";
import LockIcon from "@mui/icons-material/LockOutlined";
import WarningIcon from "@mui/icons-material/WarningAmberRounded";
import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { RunButton } from "../../../core/widget/inputs/run_button.tsx";
import { Hint } from "../../../core/widget/text/hint.tsx";
import { Notice } from "../../../core/widget/text/notice.tsx";
import type { ReportState } from "../notifier/report_notifier.ts";

interface Props {
  upload: ReportState["upload"];
  isReady: boolean;
  onSend: () => void;
}

/** The app sends the report by itself. */
export function UploadStep({ upload, isReady, onSend }: Props) {
  const t = useTranslations().dialogs.crashReport;
  const isSending = upload === "sending";
  if (upload === "sent") {
    return (
      <Box role="status" sx={thanks}>
        <CheckIcon color="primary" sx={{ fontSize: 48 }} />
        <Typography variant="titleSmall">{t.sent}</Typography>
      </Box>
    );
  }
  return (
    <Box sx={{ display: "grid", gap: 2 }}>
      <Hint icon={<LockIcon fontSize="small" />}>{t.sendKorvaneMsg}</Hint>
      {upload === "failed" && <Notice icon={<WarningIcon color="error" />}>{t.sendFailed}</Notice>}
      <RunButton icon={<UploadIcon />} isRunning={isSending} disabled={!isReady} onClick={onSend}>
        {isSending ? t.steps.uploading : t.sendKorvane}
      </RunButton>
    </Box>
  );
}

const thanks = {
  display: "grid",
  justifyItems: "center",
  gap: 1,
  p: 3,
  borderRadius: 5,
  bgcolor: "primaryContainer",
  color: "onPrimaryContainer",
};
