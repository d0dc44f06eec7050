import GlobalStyles from "@mui/material/GlobalStyles";
import { useEffect } from "react";
import { useListen } from "../../../core/state/react.tsx";
import { useLowBattery } from "../../../core/utils/device/low_battery.ts";
import { allowAmbientMotion, appSeen, wakeAmbientMotion } from "../../../core/widget/motion/ambient_motion.ts";
import { useSubject } from "../../../core/widget/use_subject.ts";
import { connectionNotifierProvider } from "../../connection/notifier/connection_notifier.ts";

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
  useListen(connectionNotifierProvider, (before, { value }) => {
    if (value !== before?.value) wakeAmbientMotion();
  });
  return null;
}

const paused = { "*, *::before, *::after": { animationPlayState: "paused !important" } };
