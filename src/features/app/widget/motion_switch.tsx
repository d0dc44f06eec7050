import GlobalStyles from "@mui/material/GlobalStyles";
import { useEffect } from "react";
import { useLowBattery } from "../../../core/utils/low_battery.ts";
import { allowAmbientMotion, appSeen } from "../../../core/widget/ambient_motion.ts";
import { useSubject } from "../../../core/widget/use_subject.ts";

/** While nobody sees the app, nothing in it moves. */
export function MotionSwitch() {
  return useSubject(appSeen) ? <AmbientMotion /> : <GlobalStyles styles={paused} />;
}

/** Decorations may move, but not with the last of the battery. */
function AmbientMotion() {
  const isLow = useLowBattery();
  useEffect(() => {
    allowAmbientMotion(!isLow);
    return () => allowAmbientMotion(false);
  }, [isLow]);
  return null;
}

const paused = { "*, *::before, *::after": { animationPlayState: "paused !important" } };
