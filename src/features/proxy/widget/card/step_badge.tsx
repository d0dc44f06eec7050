import { keyframes } from "@emotion/react";
import CheckIcon from "@mui/icons-material/CheckCircleRounded";
import ErrorIcon from "@mui/icons-material/ErrorRounded";
import Box from "@mui/material/Box";
import CircularProgress from "@mui/material/CircularProgress";
import { disc } from "../../../../core/theme/disc.ts";
import { overshoot } from "../../../../core/theme/motion.ts";
import { AnimatedSwitch } from "../../../../core/widget/motion/animated_switch.tsx";
import type { StepStatus } from "../../model/active_proxy_card_data.ts";

/** How far a step is, as a mark on the corner of its picture. */
export function StepBadge({ step }: { step: StepStatus }) {
  return (
    <Box
      sx={{
        ...disc(16),
        backgroundColor: "var(--surface)",
        boxShadow: "0 0 0 1.5px var(--surface)",
      }}
    >
      <AnimatedSwitch id={step === "slow" ? "connecting" : step}>{markOf(step)}</AnimatedSwitch>
    </Box>
  );
}

function markOf(step: StepStatus) {
  switch (step) {
    case "connected":
      return (
        <CheckIcon
          sx={{
            display: "block",
            fontSize: 16,
            color: "connected",
            animation: `${pop} 400ms ${overshoot}`,
          }}
        />
      );
    case "failed":
      return <ErrorIcon color="error" sx={{ display: "block", fontSize: 16 }} />;
    case "waiting":
      return <Box sx={{ width: 13, height: 13, border: "1.5px solid", borderColor: "outline", borderRadius: "50%" }} />;
    default:
      return <CircularProgress enableTrackSlot size={13} thickness={7} sx={{ display: "block" }} />;
  }
}

const pop = keyframes({ from: { transform: "scale(0.4)" } });
