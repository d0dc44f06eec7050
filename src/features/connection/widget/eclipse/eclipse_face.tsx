import { useTheme } from "@mui/material/styles";
import useMediaQuery from "@mui/material/useMediaQuery";
import { type CSSProperties, useEffect, useEffectEvent, useRef, useState } from "react";
import { Preferences } from "../../../../core/preferences/preferences.ts";
import { useWatch } from "../../../../core/state/react.tsx";
import { AmbientClock } from "../../../../core/widget/motion/ambient_clock.ts";
import { ambientAllowed, appSeen, wakeAmbientMotion } from "../../../../core/widget/motion/ambient_motion.ts";
import { useSubject } from "../../../../core/widget/use_subject.ts";
import { statsNotifierProvider } from "../../../stats/notifier/stats_notifier.ts";
import type { EclipseLook } from "../../model/connection_look.ts";
import { EclipseButtonPainter } from "./eclipse_button_painter.ts";
import { EclipseMotion } from "./eclipse_motion.ts";
import { EclipseTraffic } from "./eclipse_traffic.ts";
import { LightsPainter } from "./lights_painter.ts";

interface Props {
  look: EclipseLook;
  accent: string;
  showLogo: boolean;
}

/** All that moves: the lights of the traffic behind the disc, and the logo with its rings before it. */
export function EclipseFace({ look, accent, showLogo }: Props) {
  const isUp = look === "connected";
  const isDark = useTheme().palette.mode === "dark";
  const isStill = useIsStill(look);
  const isCalm = useWatch(Preferences.reduceAnimations) && isUp;
  const isStatic = isStill || isCalm;
  const traffic = useWatch(statsNotifierProvider, ({ value }) => {
    const levels = EclipseTraffic.of(isUp ? value : undefined);
    return isStatic ? EclipseTraffic.stepped(levels) : levels;
  });
  const [hasLights, setHasLights] = useState(isUp);
  if (isUp && !hasLights) setHasLights(true);

  const face = useRef<HTMLCanvasElement>(null);
  const lights = useRef<HTMLCanvasElement>(null);
  const [motion] = useState(() => new EclipseMotion());
  const [period, setPeriod] = useState<number | null>(null);

  const paint = useEffectEvent(() => {
    const next = motion.advance({ look, accent, traffic, isStill, isCalm }, AmbientClock.now);
    const [onFace, onLights] = [face.current?.getContext("2d"), lights.current?.getContext("2d")];
    if (onFace) EclipseButtonPainter.paint(onFace, next.frame, { isDark, showLogo, isStatic });
    if (onLights && isUp) LightsPainter.paint(onLights, next.frame, isDark); // else they fade out as they were
    if (next.period !== period) setPeriod(next.period);
  });
  useEffect(() => paint());
  useEffect(() => (period === null ? undefined : AmbientClock.subscribe(period, () => paint())), [period]);
  useEffect(() => (face.current ? keepSharp(face.current, () => paint()) : undefined), []);
  useWakeOnChange(look);

  return (
    <>
      {hasLights && (
        <canvas
          ref={lights}
          width={LightsPainter.pixels}
          height={LightsPainter.pixels}
          style={{ ...around(LightsPainter.reach), zIndex: -1, opacity: isUp ? 1 : 0, transition: "opacity 350ms" }}
        />
      )}
      <canvas ref={face} style={around(EclipseButtonPainter.reach)} />
    </>
  );
}

/** That the app is at work is shown even with the last of the battery. */
function useIsStill(look: EclipseLook): boolean {
  const isReduced = useMediaQuery("(prefers-reduced-motion: reduce)");
  const isSeen = useSubject(appSeen);
  const isAllowed = useSubject(ambientAllowed) || look === "starting" || look === "waiting" || look === "stopping";
  return isReduced || !isSeen || !isAllowed;
}

/** The look also changes while the tunnel's status stays, such as when a hop comes up. */
function useWakeOnChange(look: EclipseLook) {
  const last = useRef(look);
  useEffect(() => {
    if (last.current !== look) wakeAmbientMotion();
    last.current = look;
  }, [look]);
}

/** Gives the canvas the screen's pixels, and has it painted again whenever it lost its picture. */
function keepSharp(canvas: HTMLCanvasElement, paint: () => void): () => void {
  const sizes = new ResizeObserver(() => {
    canvas.width = Math.round(canvas.clientHeight * devicePixelRatio);
    canvas.height = canvas.width;
    paint();
  });
  sizes.observe(canvas);
  canvas.addEventListener("contextrestored", paint);
  return () => {
    sizes.disconnect();
    canvas.removeEventListener("contextrestored", paint);
  };
}

/** So many times as large as the disc, but cut at the edges of a narrow screen, which would scroll sideways. */
const around = (reach: number): CSSProperties => ({
  position: "absolute",
  left: "50%",
  top: "50%",
  translate: "-50% -50%",
  width: `min(${100 * reach}%, 100vw)`,
  height: `${100 * reach}%`,
  objectFit: "cover",
  pointerEvents: "none",
});
