import { keyframes } from "@emotion/react";
import Typography, { type TypographyProps } from "@mui/material/Typography";
import { AnimatedSwitch } from "./animated_switch.tsx";

type Props = Omit<TypographyProps, "children" | "noWrap"> & { children: string };

/** A text whose next wording takes the place of the old one instead of jumping in. */
export function AnimatedText({ children, ...style }: Props) {
  return (
    <AnimatedSwitch id={children} duration={600} enter={growAfter} leave={shrinkFirst}>
      <Typography {...style}>{children}</Typography>
    </AnimatedSwitch>
  );
}

/** One line, cut with an ellipsis; the next one comes up from below as the old one goes down. */
export function SlidingText({ children, ...style }: Props) {
  return (
    <AnimatedSwitch id={children} duration={560} enter={riseAfter} leave={sinkFirst} align="center start">
      <Typography {...style} noWrap>
        {children}
      </Typography>
    </AnimatedSwitch>
  );
}

const comeIn = "cubic-bezier(0.215, 0.61, 0.355, 1)";
const goOut = "cubic-bezier(0.55, 0.055, 0.675, 0.19)";

const small = { opacity: 0, transform: "scale(0.94)" };
const shrinkFirst = keyframes({ from: { animationTimingFunction: "ease-in" }, "35%, to": small });
const growAfter = keyframes({ "0%, 35%": { ...small, animationTimingFunction: "ease-out" } });

const low = { opacity: 0, transform: "translateY(25%)" };
const sinkFirst = keyframes({ from: { animationTimingFunction: goOut }, "50%, to": low });
const riseAfter = keyframes({ "0%, 50%": { ...low, animationTimingFunction: comeIn } });
