/*
 * Turns a numeric score into a coloured word, a label and a bar that grows in when it first
 * appears.
 */
import { keyframes } from "@emotion/react";
import ShieldIcon from "@mui/icons-material/ShieldOutlined";
import Box from "@mui/material/Box";
import LinearProgress from "@mui/material/LinearProgress";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../core/localization/use_translations.ts";

/** How much sites distrust an address, from 0 to 100. */
export function RiskMeter({ score }: { score: number }) {
  const { risk, riskLow, riskMedium, riskHigh } = useTranslations().dialogs.serviceCheck.address;
  // Both upper bounds belong to the lower band: 33 is low, 34 and 66 are medium, 67 is high. The
  // tone names a palette entry, used for the heading's colour and the bar's alike.
  const [tone, band] =
    score <= 33
      ? (["success", riskLow] as const)
      : score <= 66
        ? (["warning", riskMedium] as const)
        : (["error", riskHigh] as const);
  // Carries the score as it came, whereas the bar is held within 3 to 100: a score of 0 reads "0 /
  // 100" and still shows a sliver.
  const label = `${score} / 100 · ${band}`;
  return (
    <Box sx={{ display: "grid", gap: 1 }}>
      <Box sx={{ display: "flex", alignItems: "center", gap: 1, color: `${tone}.main` }}>
        <ShieldIcon fontSize="small" />
        <Typography variant="bodyMedium" color="textSecondary" sx={{ flexGrow: 1 }}>
          {risk}
        </Typography>
        <Typography variant="titleSmall" color="inherit">
          <bdi>{label}</bdi>
        </Typography>
      </Box>
      <LinearProgress
        aria-label={`${risk}: ${label}`}
        variant="determinate"
        color={tone}
        value={Math.min(100, Math.max(3, score))}
        sx={{ height: 8, borderRadius: 4, "& > *": { animation: `${grow} 600ms ease-out` } }}
      />
    </Box>
  );
}

/**
 * Without a "to", the animation ends at whatever width the bar has by its own style.
 */
const grow = keyframes({ from: { width: 0 } });
