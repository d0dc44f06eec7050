import StopIcon from "@mui/icons-material/StopRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { PulseDot } from "./pulse_dot.tsx";
import { minutesAndSeconds, useTimeLeft } from "./use_time_left.ts";

/** Reminds the user that detailed logging is on, while they describe what happened. */
export function TraceSessionBanner({ until, onStop }: { until: Date; onStop: () => void }) {
  const t = useTranslations().dialogs.crashReport.trace;
  const time = minutesAndSeconds(useTimeLeft(until));
  return (
    <Box sx={strip}>
      <PulseDot />
      <Box sx={{ flex: "1 1 160px" }}>
        <Typography variant="labelLarge" component="div" sx={{ fontWeight: 700, fontVariantNumeric: "tabular-nums" }}>
          {t.bannerTitle({ time })}
        </Typography>
        <Typography variant="bodySmall">{t.bannerMsg}</Typography>
      </Box>
      <Button color="error" startIcon={<StopIcon />} onClick={onStop}>
        {t.stop}
      </Button>
    </Box>
  );
}

const strip = {
  display: "flex",
  flexWrap: "wrap",
  alignItems: "center",
  columnGap: 1.5,
  px: 1.5,
  py: 1,
  border: 1,
  borderColor: "error.main",
  borderRadius: 3,
  bgcolor: "errorContainer",
  color: "onErrorContainer",
};
