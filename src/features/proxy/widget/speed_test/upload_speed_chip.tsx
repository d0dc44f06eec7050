import ArrowDownIcon from "@mui/icons-material/ArrowDownwardRounded";
import ArrowUpIcon from "@mui/icons-material/ArrowUpwardRounded";
import CloseIcon from "@mui/icons-material/CloseRounded";
import SpeedIcon from "@mui/icons-material/SpeedRounded";
import Box from "@mui/material/Box";
import ButtonBase from "@mui/material/ButtonBase";
import CircularProgress from "@mui/material/CircularProgress";
import Tooltip from "@mui/material/Tooltip";
import useMediaQuery from "@mui/material/useMediaQuery";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { longPress } from "../../../../core/widget/focus/long_press.ts";
import { isBusy, type Measure } from "../../model/measure.ts";
import { SpeedTestQueuedIcon } from "./speed_test_queued_icon.tsx";

interface Props {
  upload: Measure;
  download: Measure;
  /** Without these two the chip only tells the speeds. */
  onUpload?: () => void;
  onDownload?: () => void;
  /** For the rows of a list. */
  compact?: boolean;
}

/** The two speeds of an outbound, as far as they were measured; a tap or a long press tests them. */
export function UploadSpeedChip({ upload, download, onUpload, onDownload, compact = false }: Props) {
  const { speedTest, upload: texts } = useTranslations().pages.proxies;
  const isNarrow = useMediaQuery("(max-width: 479px)");
  const sides = [
    { label: speedTest.upload, measure: upload, Arrow: ArrowUpIcon },
    { label: speedTest.download, measure: download, Arrow: ArrowDownIcon },
  ].filter(({ measure }) => measure.kind !== "none");
  const hasBoth = sides.length === 2;
  const hasFailed = upload.kind === "failed" && download.kind === "failed";
  const isStacked = hasBoth && !hasFailed && isNarrow && !compact;
  const look = {
    display: "flex",
    flexDirection: isStacked ? "column" : "row",
    alignItems: isStacked ? "stretch" : "center",
    columnGap: compact ? 0.5 : 0.75,
    fontVariantNumeric: "tabular-nums",
    color: "onSurfaceVariant",
    ...(compact ? compactFrame : frame),
  };
  const speeds = (
    <>
      {(sides.length === 0 || hasFailed) && (
        <SpeedIcon color={hasFailed ? "error" : "inherit"} sx={{ fontSize: compact ? 14 : 18 }} />
      )}
      {hasFailed ? (
        <CloseIcon color="error" sx={{ fontSize: compact ? 12 : 16 }} />
      ) : (
        sides.map(({ label, measure, Arrow }) => (
          <Box key={label} sx={{ display: "flex", alignItems: "center", gap: 0.25, ...lookOf(measure) }}>
            <Arrow titleAccess={label} sx={{ fontSize: compact ? 10 : 14 }} />
            <Result measure={measure} size={compact ? 12 : 16} queued={texts.queued} />
            {isStacked && measure.kind === "value" && <Unit />}
          </Box>
        ))
      )}
      {!isStacked && sides.some(({ measure }) => measure.kind === "value") && <Unit />}
    </>
  );
  if (!onUpload || !onDownload)
    return (
      <Box dir="ltr" sx={look}>
        {speeds}
      </Box>
    );

  const test = () => {
    if (isBusy(upload)) return;
    if (hasBoth && !isBusy(download)) onDownload();
    onUpload();
  };
  return (
    <Tooltip title={hasBoth ? texts.hintBoth : texts.hint} describeChild={sides.length > 0} disableTouchListener>
      <ButtonBase
        dir="ltr"
        tabIndex={compact ? -1 : undefined} // a remote control has enough to pass in a list
        onClick={test}
        {...longPress(isBusy(download) ? undefined : onDownload)}
        sx={{
          ...look,
          "&::after": { content: '""', position: "absolute", inset: compact ? "-4px" : "-8px" }, // for the finger
        }}
      >
        {speeds}
      </ButtonBase>
    </Tooltip>
  );
}

function Result({ measure, size, queued }: { measure: Measure; size: number; queued: string }) {
  switch (measure.kind) {
    case "testing":
      return <CircularProgress color="inherit" size={size - 4} />;
    case "queued":
      return <SpeedTestQueuedIcon titleAccess={queued} style={{ fontSize: size }} />;
    case "failed":
      return <CloseIcon sx={{ fontSize: size }} />;
    case "value":
      return measure.text;
    default:
      return null;
  }
}

function Unit() {
  return (
    <Box component="span" sx={{ fontSize: "0.75em", fontWeight: 400, color: "onSurfaceVariant" }}>
      Mbps
    </Box>
  );
}

function lookOf(measure: Measure) {
  if (isBusy(measure)) return { color: "primary.main" };
  if (measure.kind !== "value") return { color: "error.main" };
  return { color: measure.isStale ? "onSurfaceVariant" : `${measure.color}.main` };
}

const frame = {
  minHeight: 32,
  px: 1,
  py: 0.5,
  borderRadius: 4,
  typography: "labelLarge",
  bgcolor: "surfaceContainerHighest",
};
const compactFrame = { px: 0.75, py: 0.25, borderRadius: 1.5, typography: "labelSmall" };
