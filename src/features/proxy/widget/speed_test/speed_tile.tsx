import CloseIcon from "@mui/icons-material/CloseRounded";
import Box from "@mui/material/Box";
import ButtonBase from "@mui/material/ButtonBase";
import CircularProgress from "@mui/material/CircularProgress";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { longPress } from "../../../../core/widget/focus/long_press.ts";
import { AnimatedSwitch } from "../../../../core/widget/motion/animated_switch.tsx";
import { isBusy, type Measure } from "../../model/measure.ts";
import { SpeedTestQueuedIcon } from "./speed_test_queued_icon.tsx";

interface Props {
  icon: ReactNode;
  label: string;
  unit: string;
  measure: Measure;
  /** Starts the test; without it the tile only shows. */
  onTap?: (() => void) | undefined;
  onLongPress?: () => void;
}

export function SpeedTile({ icon, label, unit, measure, onTap, onLongPress }: Props) {
  return (
    <ButtonBase
      onClick={isBusy(measure) ? undefined : onTap}
      {...longPress(onLongPress)}
      sx={{
        flexDirection: "column",
        gap: 0.5,
        minWidth: 0,
        minHeight: 88,
        py: 1,
        px: 0.5,
        borderRadius: 4,
        bgcolor: "surfaceContainerHighest",
        color: "onSurfaceVariant",
      }}
    >
      {icon}
      <Typography variant="labelMedium" noWrap sx={{ maxWidth: "100%" }}>
        {label}
      </Typography>
      <Box sx={{ minHeight: "1.5rem", display: "grid", alignItems: "center" }}>
        <AnimatedSwitch id={measure.kind}>
          <Result measure={measure} unit={unit} hasTest={!!onTap} />
        </AnimatedSwitch>
      </Box>
    </ButtonBase>
  );
}

function Result({ measure, unit, hasTest }: { measure: Measure; unit: string; hasTest: boolean }) {
  const t = useTranslations();
  switch (measure.kind) {
    case "testing":
      return <CircularProgress size={20} />;
    case "queued":
      return <SpeedTestQueuedIcon fontSize="small" color="primary" titleAccess={t.pages.proxies.upload.queued} />;
    case "failed":
      return <CloseIcon color="error" titleAccess={t.pages.proxies.status.failed} />;
    case "none":
      return (
        <Typography variant="labelMedium" color="primary">
          {hasTest ? t.dialogs.proxyInfo.tapToTest : "—"}
        </Typography>
      );
    default:
      return (
        <Box dir="ltr" sx={{ opacity: measure.isStale ? 0.6 : 1 }}>
          <Typography
            variant="titleMedium"
            component="span"
            color={measure.color}
            sx={{ fontVariantNumeric: "tabular-nums" }}
          >
            {measure.text}
          </Typography>{" "}
          <Typography variant="labelSmall" component="span">
            {unit}
          </Typography>
        </Box>
      );
  }
}
