import { keyframes } from "@emotion/react";
import Box from "@mui/material/Box";
import { color, tint } from "../../../../core/theme/css_colors.ts";
import type { StepStatus } from "../../model/active_proxy_card_data.ts";

/** Leads down to a step: dashes run there while it connects, and it fills once it has. */
export function StepRail({ step }: { step: StepStatus }) {
  const isConnected = step === "connected";
  return (
    <Box
      sx={{
        position: "relative",
        width: 3,
        height: "100%",
        borderRadius: "2px",
        overflow: "hidden",
        bgcolor: step === "failed" ? tint(color.error, 50) : "outlineVariant",
      }}
    >
      {(step === "connecting" || step === "slow") && <Box sx={dashes} />}
      <Box
        sx={{
          height: "100%",
          bgcolor: "connected",
          transformOrigin: "top",
          transform: isConnected ? "none" : "scaleY(0)",
          transition: isConnected ? "transform 400ms cubic-bezier(0.33, 1, 0.68, 1)" : "none",
        }}
      />
    </Box>
  );
}

const run = keyframes({ from: { transform: "translateY(-9px)" } });

const dashes = {
  position: "absolute",
  inset: "0 0 -9px",
  background: `repeating-linear-gradient(${color.primary} 0 5px, transparent 5px 9px)`,
  animation: `${run} 360ms linear infinite`,
};
