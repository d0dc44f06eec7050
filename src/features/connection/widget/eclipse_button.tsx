import { keyframes } from "@emotion/react";
import PowerIcon from "@mui/icons-material/PowerSettingsNewRounded";
import ErrorIcon from "@mui/icons-material/PriorityHighRounded";
import Box from "@mui/material/Box";
import ButtonBase from "@mui/material/ButtonBase";
import type { ReactNode } from "react";
import { color } from "../../../core/theme/css_colors.ts";
import { overshoot } from "../../../core/theme/motion.ts";
import type { ConnectionLook, EclipseLook } from "../model/connection_look.ts";
import { EclipseFace } from "./eclipse_face.tsx";
import { holdTime, useHold } from "./use_hold.ts";

interface Props extends ConnectionLook {
  hint: string | undefined;
  /** None while the button can't be pressed. */
  onTap: (() => void) | undefined;
  /** Given when it takes a hold to do what a tap does otherwise. */
  onHold: (() => void) | undefined;
  /** What the mark of an error tells when it is tapped. */
  details: { readonly label: string; readonly onOpen: () => void } | undefined;
  /** In place of the power symbol. */
  mark?: ReactNode;
  /** Badges on its rim. */
  children?: ReactNode;
}

/** The round button at the heart of the app. */
export function EclipseButton(props: Props) {
  const { look, statusLine, hint, onTap, onHold, details, mark, children } = props;
  const { isHeld, handlers } = useHold(onTap, onHold);
  const [fill, ink] = tones[look];
  return (
    <Box sx={{ ...frame, color: fill }}>
      <EclipseFace look={look} />
      <ButtonBase
        data-first-focus
        aria-label={statusLine}
        aria-description={hint}
        aria-disabled={!onTap}
        disableRipple={!onTap}
        {...handlers}
        sx={{ ...disc, backgroundColor: fill, color: ink, touchAction: onHold ? "none" : "manipulation" }}
      >
        <Box sx={markStyles[look] ?? symbol}>{mark ?? <PowerIcon />}</Box>
      </ButtonBase>
      <HoldRing isHeld={isHeld} />
      {details && (
        <ButtonBase aria-label={details.label} onClick={details.onOpen} sx={errorBadge}>
          <ErrorIcon fontSize="small" />
        </ButtonBase>
      )}
      {children}
    </Box>
  );
}

/** Closes while the button is held, and opens again quickly when it is let go too early. */
function HoldRing({ isHeld }: { isHeld: boolean }) {
  return (
    <Box component="svg" viewBox="-50 -50 100 100" aria-hidden sx={holdRing}>
      <Box component="circle" r="47" pathLength="100" strokeDasharray="100" sx={isHeld ? closing : opening} />
    </Box>
  );
}

const main = [color.primary, color.onPrimary] as const;
const tones: Readonly<Record<EclipseLook, readonly [fill: string, ink: string]>> = {
  loading: main,
  idle: main,
  starting: main,
  waiting: main,
  stopping: main,
  connected: [color.connected, color.onConnected],
  broken: ["#e3a63a", "#432c00"], // the theme's warning is a dull brown where it fills so much
  error: [color.error, color.onError],
};

const frame = {
  "--size": "clamp(120px, 18.5vh, 180px)",
  position: "relative",
  isolation: "isolate",
  width: "var(--size)",
  height: "var(--size)",
  m: "calc(var(--size) * 0.24)",
  transition: "color 450ms",
};
const disc = {
  width: 1,
  height: 1,
  borderRadius: "50%",
  transition: "background-color 450ms, color 450ms",
  "&.Mui-focusVisible": { outlineOffset: 6 },
};

const symbol = {
  width: "43%",
  height: "43%",
  transition: "opacity 400ms",
  "& > svg": { display: "block", width: 1, height: 1 },
};
const pulse = keyframes({ to: { opacity: 0.5 } });
const shake = keyframes({
  "20%, 60%": { translate: "-6%" },
  "40%, 80%": { translate: "6%" },
});
const working = { ...symbol, animation: `${pulse} 800ms ease-in-out infinite alternate` };
const markStyles: Partial<Record<EclipseLook, object>> = {
  loading: { ...symbol, opacity: 0.38 },
  starting: working,
  waiting: working,
  stopping: working,
  error: { ...symbol, animation: `${shake} 400ms` },
};

const pop = keyframes({ from: { scale: "0" } });
const errorBadge = {
  position: "absolute",
  right: "4%",
  bottom: "4%",
  width: 32,
  height: 32,
  borderRadius: "50%",
  backgroundColor: color.errorContainer,
  color: color.onErrorContainer,
  boxShadow: `0 0 0 3px ${color.page}`,
  animation: `${pop} 400ms 300ms ${overshoot} backwards`,
  "&::after": { content: '""', position: "absolute", inset: -8 }, // 48 for the finger
};

const holdRing = {
  position: "absolute",
  inset: "-17%",
  rotate: "-90deg",
  fill: "none",
  stroke: color.error,
  strokeWidth: 5,
  strokeLinecap: "round",
  pointerEvents: "none",
};
// Also for those who want less motion: it tells how long to hold.
const closing = { strokeDashoffset: 0, transition: `stroke-dashoffset ${holdTime}ms linear !important` };
const opening = {
  strokeDashoffset: 100,
  opacity: 0,
  transition: `stroke-dashoffset ${holdTime / 4}ms linear, opacity 0s ${holdTime / 4}ms !important`,
};
