import { useTheme } from "@mui/material/styles";
import useMediaQuery from "@mui/material/useMediaQuery";
import { useEffect, useRef } from "react";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { AmbientClock } from "../../../core/widget/motion/ambient_clock.ts";
import { ambientAllowed } from "../../../core/widget/motion/ambient_motion.ts";
import { useSubject } from "../../../core/widget/use_subject.ts";
import { statsNotifierProvider } from "../../stats/notifier/stats_notifier.ts";
import { paintLights } from "./eclipse_painter.ts";
import { EclipseTraffic } from "./eclipse_traffic.ts";

/** The canvas's side in diameters of the disc, and in pixels: lights so soft look no better on a sharper one. */
const reach = 2.5;
const pixels = 320;

/** The traffic as light around the disc. It stands still while it is off or has nothing to show. */
export default function EclipseLights({ isOn }: { isOn: boolean }) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const isDark = useTheme().palette.mode === "dark";
  const isReduced = useMediaQuery("(prefers-reduced-motion: reduce)");
  const isCalm = useWatch(Preferences.reduceAnimations) || isReduced;
  const isMoving = useSubject(ambientAllowed) && !isCalm;
  const { download, upload } = useWatch(statsNotifierProvider, ({ value }) =>
    isMoving ? EclipseTraffic.of(value) : inSteps(EclipseTraffic.of(value)),
  );
  const motion = useRef({ download: 0, upload: 0, phase: 0, time: 0 });

  useEffect(() => {
    const context = canvas.current?.getContext("2d");
    if (!context || !isOn) return;
    const now = motion.current;
    const paint = () => {
      context.setTransform(1, 0, 0, 1, pixels / 2, pixels / 2);
      context.clearRect(-pixels / 2, -pixels / 2, pixels, pixels);
      paintLights(context, { traffic: now, phase: now.phase, radius: pixels / reach / 2, isDark });
    };
    if (!isMoving) {
      Object.assign(now, { download, upload });
      return paint();
    }
    const end = AmbientClock.subscribe(66, () => {
      const passed = Math.min(0.1, AmbientClock.now - now.time); // after a pause it goes on where it was
      now.time = AmbientClock.now;
      now.phase += passed;
      now.download = approach(now.download, download, passed);
      now.upload = approach(now.upload, upload, passed);
      paint();
      if (Math.max(download, upload, now.download, now.upload) < 0.01) end();
    });
    return end;
  }, [download, upload, isOn, isMoving, isDark]);

  return (
    <canvas
      ref={canvas}
      width={pixels}
      height={pixels}
      style={{ position: "absolute", inset: `${50 - 50 * reach}%`, width: `${100 * reach}%`, pointerEvents: "none" }}
    />
  );
}

/** Lights that stand still are not drawn again for every byte. */
const inSteps = ({ download, upload }: EclipseTraffic): EclipseTraffic => ({
  download: Math.round(download * 4) / 4,
  upload: Math.round(upload * 4) / 4,
});

/** Light comes quickly and fades slowly. */
const approach = (level: number, target: number, seconds: number) =>
  level + (target - level) * (1 - Math.exp(-seconds / (target > level ? 0.8 : 2.5)));
