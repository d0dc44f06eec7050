import { keyframes } from "@emotion/react";
import Box from "@mui/material/Box";
import { lazy, Suspense, useState } from "react";
import { useWatch } from "../../../core/state/react.tsx";
import { statsNotifierProvider } from "../../stats/notifier/stats_notifier.ts";
import type { EclipseLook } from "../model/connection_look.ts";
import { EclipseTraffic } from "./eclipse_traffic.ts";

const EclipseLights = lazy(() => import("./eclipse_lights.tsx"));

/**
 * What lies around the disc, in the colour of the text. At rest it is an empty orbit, on which a light runs while the
 * tunnel starts and stops. A sweep searches for a way through, two halos have found it, and these give way to the lights
 * of the traffic. Where nothing gets through, the orbit is broken.
 */
export function EclipseFace({ look }: { look: EclipseLook }) {
  const isUp = look === "connected";
  const [isNew, celebrated] = useIsNew(look);
  const [hasLights, setHasLights] = useState(isUp);
  if (isUp && !hasLights) setHasLights(true);
  const hasHalos = isUp || look === "waiting";
  const isLit = useWatch(statsNotifierProvider, ({ value }) => {
    const { download, upload } = EclipseTraffic.of(value);
    return isUp && Math.max(download, upload) > 0.4;
  });
  return (
    <>
      {halos.map(({ scale, opacity }) => (
        <Box key={scale} sx={halo} style={{ scale: hasHalos ? scale : 1, opacity: isLit ? 0.02 : opacity }} />
      ))}
      <Box
        component="svg"
        viewBox="-50 -50 100 100"
        sx={orbit}
        style={{ opacity: hasHalos || look === "broken" ? 0 : 0.4 }}
      >
        <circle r="49" />
      </Box>
      {look === "broken" && (
        <Box component="svg" viewBox="-50 -50 100 100" sx={orbit}>
          <circle r="49" strokeWidth="2" strokeLinecap="round" pathLength="100" strokeDasharray="4 6" />
        </Box>
      )}
      {(look === "starting" || look === "stopping") && (
        <Box component="svg" viewBox="-50 -50 100 100" sx={look === "starting" ? forward : backward}>
          <circle r="49" strokeWidth="2.6" strokeLinecap="round" pathLength="100" strokeDasharray="26 74" />
        </Box>
      )}
      {look === "waiting" && <Box sx={sweep} />}
      {isUp && isNew && <Box sx={ripple} onAnimationEnd={celebrated} />}
      {hasLights && (
        <Box sx={lights} style={{ opacity: isUp ? 1 : 0 }}>
          <Suspense>
            <EclipseLights isOn={isUp} />
          </Suspense>
        </Box>
      )}
    </>
  );
}

/** Whether the look came in while the button was watched, and not after a short interruption. */
function useIsNew(look: EclipseLook): [isNew: boolean, end: () => void] {
  const [shown, setShown] = useState({ look, isNew: false, leftAt: Number.NEGATIVE_INFINITY });
  if (shown.look !== look) {
    const now = performance.now();
    const leftAt = shown.look === "connected" ? now : shown.leftAt;
    setShown({ look, isNew: shown.look !== "loading" && now - leftAt > 2000, leftAt });
  }
  return [shown.isNew, () => setShown({ ...shown, isNew: false })];
}

const halos = [
  { scale: 1.48, opacity: 0.08 },
  { scale: 1.22, opacity: 0.18 },
];

const turn = keyframes({ to: { rotate: "1turn" } });
const spread = keyframes({ from: { scale: "1", opacity: 0.6 }, to: { scale: "1.9", opacity: 0 } });
const spring = "cubic-bezier(0.34, 1.4, 0.64, 1)";

const around = { position: "absolute", inset: 0, borderRadius: "50%", pointerEvents: "none" } as const;
const halo = { ...around, bgcolor: "currentColor", transition: `scale 600ms ${spring}, opacity 600ms` };
const lights = { ...around, transition: "opacity 350ms" };
const ripple = { ...around, border: "3px solid", animation: `${spread} 1.4s cubic-bezier(0.215, 0.61, 0.355, 1) both` };

const outside = { ...around, inset: "-24%" };
const orbit = { ...outside, fill: "none", stroke: "currentColor", transition: "opacity 400ms" };
const forward = { ...orbit, animation: `${turn} 1.1s linear infinite` };
const backward = { ...forward, animationDirection: "reverse" };
const sweep = {
  ...outside,
  background: "conic-gradient(transparent 40%, currentColor)",
  opacity: 0.45,
  animation: `${turn} 2.4s linear infinite`,
};
