import { type ReactNode, useEffect, useState } from "react";
import { appSeen } from "../../../core/widget/ambient_motion.ts";
import { AnimatedSwitch } from "../../../core/widget/animated_switch.tsx";

/** Two things to say in one place, in turn. */
export function Alternating({ first, second }: { first: ReactNode; second: ReactNode }) {
  const [isFirst, setFirst] = useState(true);
  useEffect(() => {
    const timer = setInterval(() => appSeen.value && setFirst((was) => !was), 3000);
    return () => clearInterval(timer);
  }, []);
  return (
    <AnimatedSwitch id={String(isFirst)} duration={400} align="center start">
      {isFirst ? first : second}
    </AnimatedSwitch>
  );
}
