import { keyframes } from "@emotion/react";
import HourglassIcon from "@mui/icons-material/HourglassEmptyRounded";
import type { SvgIconProps } from "@mui/material/SvgIcon";
import { AmbientLoop, inLoop } from "../../../../core/widget/motion/ambient_loop.tsx";

const turn = keyframes({
  from: { rotate: "0deg", animationTimingFunction: "cubic-bezier(0.65, 0, 0.35, 1)" },
  "50%, to": { rotate: "180deg" },
});

/** A speed test that waits for its turn. */
export function SpeedTestQueuedIcon(icon: SvgIconProps) {
  return (
    <AmbientLoop
      period={1600}
      still={<HourglassIcon {...icon} />}
      moving={<HourglassIcon {...icon} sx={inLoop(turn)} />}
    />
  );
}
