import Box from "@mui/material/Box";
import { color } from "../../../../core/theme/css_colors.ts";
import { holdTime } from "./use_hold.ts";

/** While the button is held it fills up, and a ring closes around it. Let go too early, both run back quickly. */
export function HoldRing({ isHeld }: { isHeld: boolean }) {
  return (
    <Box component="svg" viewBox="-74 -74 148 148" aria-hidden sx={[picture, isHeld ? closing : opening]}>
      <circle className="fill" r="74" />
      <circle className="ring" r="82" pathLength="100" strokeDasharray="100 101" transform="rotate(-90)" />
    </Box>
  );
}

const picture = {
  position: "absolute",
  inset: 0,
  overflow: "visible",
  pointerEvents: "none",
  "& .fill": { fill: color.error, opacity: 0.35 },
  "& .ring": { fill: "none", stroke: color.error, strokeWidth: 6, strokeLinecap: "round" },
};

// Important, so that it also runs for those who want less motion: it tells how long to hold.
const closing = {
  "& circle": { transition: `clip-path ${holdTime}ms linear, stroke-dashoffset ${holdTime}ms linear !important` },
  "& .fill": { clipPath: "inset(0 0 0)" },
  "& .ring": { strokeDashoffset: 0 },
};
const back = `${holdTime / 4}ms linear`;
const opening = {
  "& circle": { transition: `clip-path ${back}, stroke-dashoffset ${back}, visibility ${back} !important` },
  "& .fill": { clipPath: "inset(100% 0 0)" },
  "& .ring": { strokeDashoffset: 100, visibility: "hidden" },
};
