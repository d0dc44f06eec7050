import { keyframes } from "@emotion/react";
import Box from "@mui/material/Box";
import { AmbientLoop, inLoop } from "../../../core/widget/motion/ambient_loop.tsx";

/** Something is being recorded. */
export function PulseDot() {
  return (
    <Box component="span" sx={place}>
      <AmbientLoop period={1400} still={null} moving={<Box component="span" sx={halo} />} />
      <Box component="span" sx={dot} />
    </Box>
  );
}

const spread = keyframes({
  from: { transform: "scale(0.43)", opacity: 0.45, animationTimingFunction: "ease-out" },
  to: { opacity: 0 },
});

const place = { flex: "none", display: "inline-grid", placeItems: "center", width: 14, height: 14 };
const circle = { gridArea: "1 / 1", borderRadius: "50%", bgcolor: "error.main" };
const dot = { ...circle, width: 8, height: 8 };
const halo = { ...circle, width: 14, height: 14, ...inLoop(spread) };
