import { keyframes } from "@emotion/react";
import PublicOffIcon from "@mui/icons-material/PublicOffRounded";
import Box from "@mui/material/Box";
import { color, tint } from "../../../core/theme/css_colors.ts";
import { overshoot } from "../../../core/theme/motion.ts";
import { AnimatedSwitch } from "../../../core/widget/motion/animated_switch.tsx";

/** A red disc behind it tells that the kill switch is on; it takes no more room than the icon. */
export function KillSwitchIcon({ on, size }: { on: boolean; size: number }) {
  const edge = size / 4;
  return (
    <Box
      sx={{
        flex: "none",
        p: `${edge}px`,
        m: `${-edge}px`,
        borderRadius: "50%",
        bgcolor: on ? tint(color.error, 16) : "transparent",
        transition: "background-color 320ms",
        "& svg": { display: "block", fontSize: size },
      }}
    >
      <AnimatedSwitch id={String(on)} duration={320} enter={grow} leave={shrink}>
        <PublicOffIcon sx={{ color: on ? "error.main" : "onSurfaceVariant" }} />
      </AnimatedSwitch>
    </Box>
  );
}

const small = { opacity: 0, transform: "scale(0.6)" };
const grow = keyframes({ from: { ...small, animationTimingFunction: overshoot } });
const shrink = keyframes({ from: { animationTimingFunction: "ease-in" }, to: small });
