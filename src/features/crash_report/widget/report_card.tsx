import ErrorIcon from "@mui/icons-material/ErrorOutlineRounded";
import FolderZipIcon from "@mui/icons-material/FolderZipOutlined";
import Box from "@mui/material/Box";
import CircularProgress from "@mui/material/CircularProgress";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { disc } from "../../../core/theme/disc.ts";
import { AnimatedSwitch } from "../../../core/widget/motion/animated_switch.tsx";
import type { ReportState } from "../notifier/report_notifier.ts";
import { FileChip } from "./file_chip.tsx";
import { ScrubChecklist } from "./scrub_checklist.tsx";

/** How far the report is. */
export function ReportCard({ bundle }: Pick<ReportState, "bundle">) {
  const { steps } = useTranslations().dialogs.crashReport;
  const stage = typeof bundle === "string" ? bundle : "ready";
  const looks = {
    preparing: { mark: <CircularProgress size={44} />, title: steps.preparing, colors: calm },
    ready: { mark: <FolderZipIcon />, title: steps.ready, colors: calm },
    failed: { mark: <ErrorIcon />, title: steps.prepareFailed, colors: alert },
  };
  const { mark, title, colors } = looks[stage];
  return (
    <Box role="status" sx={[card, colors]}>
      <AnimatedSwitch id={stage} duration={280}>
        <Box sx={[disc(44), stage === "ready" && { bgcolor: "primary.main", color: "primary.contrastText" }]}>
          {mark}
        </Box>
      </AnimatedSwitch>
      <Box sx={content}>
        <Typography variant="titleSmall" component="h3">
          {title}
        </Typography>
        {typeof bundle !== "string" && <FileChip path={bundle.path} />}
        {bundle !== "failed" && <ScrubChecklist bundle={bundle} />}
      </Box>
    </Box>
  );
}

/** Below the mark where the text is large. */
const content = {
  flex: "1 1 9em",
  display: "grid",
  gridTemplateColumns: "minmax(0, 1fr)",
  justifyItems: "start",
  gap: 1,
};

const card = {
  display: "flex",
  flexWrap: "wrap",
  alignItems: "center",
  gap: 2,
  p: 2,
  border: 1,
  borderRadius: 5,
  transition: "background-color 280ms, border-color 280ms",
};
const calm = { bgcolor: "surfaceContainerHighest", borderColor: "outlineVariant", color: "onSurface" };
const alert = { bgcolor: "errorContainer", borderColor: "error.main", color: "onErrorContainer" };
