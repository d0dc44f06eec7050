import { keyframes } from "@emotion/react";
import CheckIcon from "@mui/icons-material/CheckRounded";
import LeakIcon from "@mui/icons-material/PriorityHighRounded";
import UnsureIcon from "@mui/icons-material/QuestionMarkRounded";
import UnknownIcon from "@mui/icons-material/RefreshRounded";
import Box from "@mui/material/Box";
import useMediaQuery from "@mui/material/useMediaQuery";
import type { ReactNode } from "react";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { tint } from "../../../core/theme/css_colors.ts";
import { AnimatedSwitch } from "../../../core/widget/motion/animated_switch.tsx";
import type { LeakVerdict } from "../model/leak_verdict.ts";
import { leakColor } from "./leak_color.ts";

const symbols: Readonly<Record<LeakVerdict, ReactNode>> = {
  pending: null,
  safe: <CheckIcon />,
  unsure: <UnsureIcon />,
  leak: <LeakIcon />,
  unknown: <UnknownIcon />,
};

/** In a square of 112. */
const outline =
  "M56 18C67.3 26.1 78.3 28.5 89 29.3V53.6C89 74.1 74.5 86.2 56 92.7C37.5 86.2 23 74.1 23 53.6V29.3C33.7 28.5 44.7 26.1 56 18Z";

/** The verdict as a shield, in which a radar turns while it is still to come. */
export function LeakShield({ verdict }: { verdict: LeakVerdict }) {
  const isReduced = useMediaQuery("(prefers-reduced-motion: reduce)");
  const isCalm = useWatch(Preferences.reduceAnimations) || isReduced;
  const isSweeping = verdict === "pending" && !isCalm;
  return (
    <Box aria-hidden sx={{ ...square, color: leakColor[verdict] }}>
      {isSweeping && (
        <>
          <Box sx={pulse} />
          <Box sx={{ ...pulse, animationDelay: "-900ms" }} />
          <Box sx={{ position: "absolute", inset: 0, clipPath: `path("${outline}")` }}>
            <Box sx={beam} />
          </Box>
        </>
      )}
      <Box component="svg" viewBox="0 0 112 112" sx={{ position: "absolute", inset: 0 }}>
        <path
          d={outline}
          fill="currentColor"
          fillOpacity={isSweeping ? 0.06 : 0.18}
          stroke="currentColor"
          strokeWidth={2.5}
          strokeLinejoin="round"
        />
      </Box>
      <AnimatedSwitch id={verdict} duration={400} enter={pop}>
        <Box sx={{ display: "grid", mb: 0.75, "& svg": { fontSize: 45 } }}>{symbols[verdict]}</Box>
      </AnimatedSwitch>
    </Box>
  );
}

const square = {
  position: "relative",
  display: "grid",
  placeItems: "center",
  width: 112,
  height: 112,
  transition: "color 450ms linear",
};

const turn = keyframes({ to: { transform: "rotate(1turn)" } });
const beam = {
  position: "absolute",
  inset: -24,
  background: `conic-gradient(transparent 70%, ${tint("currentColor", 45)})`,
  animation: `${turn} 1800ms linear infinite`,
};

const grow = keyframes({ from: { transform: "scale(0.68)", opacity: 0.3 }, to: { transform: "scale(1)", opacity: 0 } });
const pulse = {
  position: "absolute",
  inset: 0,
  borderRadius: "50%",
  border: "1.5px solid",
  animation: `${grow} 1800ms linear infinite`,
};

const pop = keyframes({
  from: { opacity: 0, transform: "scale(0.4)" },
  "60%": { opacity: 1, transform: "scale(1.12)" },
});
