import { keyframes } from "@emotion/react";
import ShieldIcon from "@mui/icons-material/ShieldRounded";
import Box from "@mui/material/Box";
import { AmbientLoop, inLoop } from "../../../core/widget/motion/ambient_loop.tsx";

/** A shield with a comet around it, in the colours of both. */
export function OrbitShield({ shield, orbit }: { shield: string; orbit: string }) {
  return (
    <Box sx={{ display: "grid", placeItems: "center" }}>
      <AmbientLoop period={8000} still={null} moving={<Orbit color={orbit} />} />
      {/* Without a position it would lie below both halves. */}
      <ShieldIcon sx={{ gridArea: "1 / 1", position: "relative", fontSize: 17, color: shield }} />
      <AmbientLoop period={8000} still={null} moving={<Orbit color={orbit} isNearHalf />} />
    </Box>
  );
}

/** A circle seen from the side, whose strokes keep their width. The nearer half lies before what it goes around. */
function Orbit({ color, isNearHalf }: { color: string; isNearHalf?: boolean }) {
  return (
    <Box component="svg" viewBox="-11 -11 22 22" aria-hidden sx={[picture, !!isNearHalf && nearHalf]}>
      <g transform="scale(1 0.35)" stroke={color}>
        <circle r={10} strokeWidth={0.8} opacity={0.2} />
        <Box component="g" sx={inLoop(turn)}>
          <path d="M10 0A10 10 0 0 0 8.25 -5.65" strokeWidth={1.4} opacity={0.3} />
          <path d="M10 0A10 10 0 0 0 9.55 -2.96" strokeWidth={2} opacity={0.5} />
          <path d="M10 0h0" strokeWidth={3.2} />
        </Box>
      </g>
    </Box>
  );
}

const turn = keyframes({ from: { rotate: "0deg" }, to: { rotate: "360deg" } });

const picture = {
  gridArea: "1 / 1",
  width: 22,
  height: 22,
  overflow: "visible",
  rotate: "-12.6deg",
  fill: "none",
  strokeLinecap: "round",
  "& :is(circle, path)": { vectorEffect: "non-scaling-stroke" },
};
const nearHalf = { clipPath: "inset(50% -2px -2px)" };
