import { keyframes } from "@emotion/react";
import CheckIcon from "@mui/icons-material/CheckRounded";
import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";
import { disc } from "../../../core/theme/disc.ts";
import { AnimatedSwitch } from "../../../core/widget/motion/animated_switch.tsx";

interface Props {
  number: number;
  state: "waiting" | "active" | "done";
  title: string;
  subtitle?: string | undefined;
  isLast?: boolean;
  /** A button for what the step asks for. */
  action?: ReactNode;
}

/** One of several things to do in turn. */
export function TimelineStep({ number, state, title, subtitle, isLast = false, action }: Props) {
  return (
    <Box
      component="li"
      aria-current={state === "active" ? "step" : undefined}
      sx={{ display: "grid", gridTemplateColumns: "30px minmax(0, 1fr)", columnGap: 1.5 }}
    >
      <Box sx={{ display: "flex", flexDirection: "column", alignItems: "center" }}>
        <Box sx={[circle, circles[state]]}>
          <AnimatedSwitch id={state === "done" ? "done" : "number"} duration={280} enter={pop}>
            {state === "done" ? <CheckIcon sx={{ display: "block", fontSize: 18 }} /> : number}
          </AnimatedSwitch>
        </Box>
        {!isLast && <Box sx={{ ...connector, bgcolor: state === "done" ? "primary.main" : "outlineVariant" }} />}
      </Box>
      <Box sx={{ pt: 0.5, pb: isLast ? 0 : 2, opacity: state === "waiting" ? 0.6 : 1, transition: "opacity 280ms" }}>
        <Typography sx={{ fontWeight: state === "active" ? 700 : undefined }}>{title}</Typography>
        {subtitle && (
          <Typography variant="bodyMedium" color="textSecondary">
            {subtitle}
          </Typography>
        )}
        {action && <Box sx={{ mt: 1 }}>{action}</Box>}
      </Box>
    </Box>
  );
}

const pop = keyframes({ from: { transform: "scale(0)" }, "70%": { transform: "scale(1.15)" } });

const circle = {
  ...disc(30),
  fontSize: 14, // the circle doesn't grow with the text
  transition: "background-color 280ms, box-shadow 280ms",
};
const circles = {
  waiting: { bgcolor: "surfaceContainerHighest", color: "onSurfaceVariant" },
  active: {
    bgcolor: "primaryContainer",
    color: "onPrimaryContainer",
    fontWeight: 700,
    boxShadow: "inset 0 0 0 2px var(--md-palette-primary-main), 0 2px 8px rgb(0 0 0 / 0.2)",
  },
  done: { bgcolor: "primary.main", color: "primary.contrastText" },
};
const connector = { flexGrow: 1, width: 2, transition: "background-color 280ms" };
