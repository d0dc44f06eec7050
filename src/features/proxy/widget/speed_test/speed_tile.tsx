import CloseIcon from "@mui/icons-material/CloseRounded";
import Box from "@mui/material/Box";
import ButtonBase from "@mui/material/ButtonBase";
import CircularProgress from "@mui/material/CircularProgress";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { color, mix } from "../../../../core/theme/css_colors.ts";
import { longPress } from "../../../../core/widget/focus/long_press.ts";
import { AnimatedSwitch } from "../../../../core/widget/motion/animated_switch.tsx";
import { isBusy, type Measure } from "../../model/measure.ts";
import type { MeasureColor } from "../../model/speed_text.ts";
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
  const accent = accentOf(measure);
  const isStale = measure.kind === "value" && measure.isStale;
  const isPale = isStale || (measure.kind !== "value" && measure.kind !== "failed");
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
        bgcolor: mix(color[`${accent}Container`], isPale ? 30 : 80, color.surfaceContainerHighest),
        color: "onSurfaceVariant",
        transition: "background-color 250ms linear",
        "& > svg": { color: color[accent], opacity: isStale ? 0.45 : 1 },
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

const accentOf = (measure: Measure) =>
  measure.kind === "value" ? measure.color : measure.kind === "failed" ? "error" : "primary";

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
        <Typography variant="labelMedium" sx={{ color: ink.primary }}>
          {hasTest ? t.dialogs.proxyInfo.tapToTest : "—"}
        </Typography>
      );
    default:
      return (
        <Box dir="ltr">
          <Typography
            variant="titleMedium"
            component="span"
            sx={{ fontVariantNumeric: "tabular-nums", ...(measure.isStale ? stale : fresh)(measure.color) }}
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

const ink = {
  primary: color.onPrimaryContainer,
  success: color.onSuccessContainer,
  warning: color.onWarningContainer,
  error: color.onErrorContainer,
};

const fresh = (accent: MeasureColor) => ({ color: ink[accent], fontWeight: 700 });
/** Greyer and thinner: a paler number couldn't be read. */
const stale = (accent: MeasureColor) => ({ color: mix(color[accent], 60, color.onSurfaceVariant), fontWeight: 400 });
