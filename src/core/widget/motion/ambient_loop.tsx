import type { Keyframes } from "@emotion/react";
import useMediaQuery from "@mui/material/useMediaQuery";
import { type ReactNode, useLayoutEffect, useRef } from "react";
import { useSubject } from "../use_subject.ts";
import { AmbientClock } from "./ambient_clock.ts";
import { ambientMotion, appSeen } from "./ambient_motion.ts";

interface Forms {
  moving: ReactNode;
  still: ReactNode;
}

/** The moving form while ambient motion is on and the user has nothing against animations, else the still one. */
export function AmbientMotionBuilder({ moving, still }: Forms) {
  const isOn = useSubject(ambientMotion);
  const isSeen = useSubject(appSeen);
  const isReduced = useMediaQuery("(prefers-reduced-motion: reduce)");
  return isOn && isSeen && !isReduced ? moving : still;
}

/**
 * An endless decoration. All loops of one period move in step, on the clock that they share:
 *
 *     <AmbientLoop period={1600} still={<SyncIcon />} moving={<SyncIcon sx={inLoop(turn)} />} />
 */
export function AmbientLoop({ period, moving, still }: Forms & { period: number }) {
  return <AmbientMotionBuilder moving={<Loop period={period}>{moving}</Loop>} still={still} />;
}

/** Plays keyframes once in each period of the loop around it; they bring their own pauses and easings. */
export const inLoop = (frames: Keyframes) => ({
  animation: `${frames} 1s linear paused both`,
  animationDelay: "calc(var(--phase) * -1s)",
});

function Loop({ period, children }: { period: number; children: ReactNode }) {
  const scope = useRef<HTMLSpanElement>(null);
  useLayoutEffect(() => {
    const seconds = period / 1000;
    const move = () => scope.current?.style.setProperty("--phase", String((AmbientClock.now % seconds) / seconds));
    move();
    return AmbientClock.subscribe(50, move);
  }, [period]);
  return (
    <span ref={scope} style={{ display: "contents" }}>
      {children}
    </span>
  );
}
