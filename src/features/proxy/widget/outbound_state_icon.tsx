import { keyframes } from "@emotion/react";
import FingerprintIcon from "@mui/icons-material/FingerprintRounded";
import HourglassIcon from "@mui/icons-material/HourglassEmptyRounded";
import SearchIcon from "@mui/icons-material/SearchRounded";
import SyncIcon from "@mui/icons-material/SyncRounded";
import Box from "@mui/material/Box";
import { AmbientMotionBuilder } from "../../../core/widget/motion/ambient_loop.tsx";
import { Status } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";

interface Props {
  status: Status | undefined;
  /** It takes longer than it should. */
  isSlow?: boolean;
  /** Nothing else nearby tells that something is wrong. */
  isWarning?: boolean;
}

/** What an outbound is busy with that is not up yet. */
export function OutboundStateIcon({ status, isSlow, isWarning }: Props) {
  const icon = isSlow ? <Clock /> : iconOf(status);
  const look = isWarning ? { ...frame, bgcolor: "warning.main", color: "warning.contrastText" } : frame;
  return (
    <AmbientMotionBuilder
      moving={<Box sx={look}>{icon}</Box>}
      still={<Box sx={{ ...look, "& *": { animation: "none !important" } }}>{icon}</Box>}
    />
  );
}

const frame = {
  display: "grid",
  placeItems: "center",
  width: 24,
  height: 24,
  borderRadius: 2,
  bgcolor: "surfaceContainerHighest",
  color: "onSurfaceVariant",
  "& > svg": { fontSize: 16 },
};

function iconOf(status: Status | undefined) {
  switch (status) {
    case Status.REGISTERING:
      return <FingerprintIcon sx={{ animation: `${pulse} 800ms ease-in-out infinite alternate` }} />;
    case Status.SEARCHING:
      return <SearchIcon sx={{ animation: `${circle} 1600ms linear infinite` }} />;
    case Status.RECONNECTING:
      return <SyncIcon sx={{ animation: `${turnBack} 1200ms linear infinite` }} />;
    default:
      return <HourglassIcon sx={{ animation: `${turnOver} 1600ms infinite` }} />;
  }
}

/** Its hour passes in half a minute. */
function Clock() {
  const hand = (seconds: number) => ({ transformOrigin: "8px 8px", animation: `${turn} ${seconds}s linear infinite` });
  return (
    <Box
      component="svg"
      viewBox="0 0 16 16"
      aria-hidden
      sx={{ width: 16, fill: "none", stroke: "currentColor", strokeLinecap: "round", strokeWidth: 1.6 }}
    >
      <circle cx="8" cy="8" r="7" />
      <Box component="path" d="M8 8V3.8" sx={hand(3)} />
      <Box component="path" d="M8 8h2.8" sx={hand(36)} />
    </Box>
  );
}

const turn = keyframes({ to: { transform: "rotate(1turn)" } });
export const turnBack = keyframes({ to: { transform: "rotate(-1turn)" } });
const turnOver = keyframes({
  from: { transform: "none", animationTimingFunction: "cubic-bezier(0.65, 0, 0.35, 1)" },
  "50%, to": { transform: "rotate(0.5turn)" },
});
const pulse = keyframes({ from: { opacity: 0.55 } });
const circle = keyframes({
  from: { transform: "rotate(0turn) translateX(3px) rotate(0turn)" },
  to: { transform: "rotate(1turn) translateX(3px) rotate(-1turn)" },
});
