import SafeIcon from "@mui/icons-material/CheckCircleRounded";
import LeakIcon from "@mui/icons-material/ErrorRounded";
import ExpandIcon from "@mui/icons-material/ExpandMoreRounded";
import UnsureIcon from "@mui/icons-material/HelpRounded";
import UnknownIcon from "@mui/icons-material/RemoveCircleRounded";
import Box from "@mui/material/Box";
import ButtonBase from "@mui/material/ButtonBase";
import Card from "@mui/material/Card";
import CircularProgress from "@mui/material/CircularProgress";
import Collapse from "@mui/material/Collapse";
import Typography from "@mui/material/Typography";
import { type ReactNode, useId, useState } from "react";
import { color, tint } from "../../../core/theme/css_colors.ts";
import { disc } from "../../../core/theme/disc.ts";
import { AnimatedSwitch } from "../../../core/widget/motion/animated_switch.tsx";
import type { LeakVerdict } from "../model/leak_verdict.ts";
import { leakColor } from "./leak_color.ts";

interface Props {
  icon: ReactNode;
  title: string;
  /** None for what the app can't judge. */
  verdict: LeakVerdict | null;
  summary: string;
  /** What is checked here, and why it matters. */
  about: string;
  /** Also opens while its verdict is to come. */
  opensAlways?: boolean;
  children: ReactNode;
}

/** One check: its outcome in a line, which opens to the details, by itself when something is wrong. */
export function CheckCard({ icon, title, verdict, summary, about, opensAlways, children }: Props) {
  const id = useId();
  const needsAttention = verdict === "leak" || verdict === "unsure";
  const [needed, setNeeded] = useState(needsAttention);
  const [isWanted, setWanted] = useState(needsAttention);
  if (needed !== needsAttention) {
    setNeeded(needsAttention);
    if (needsAttention) setWanted(true);
  }
  const isPending = verdict === "pending" && !opensAlways;
  const isOpen = isWanted && !isPending;
  return (
    <Card sx={{ overflow: "clip" /* unlike "hidden", it lets what is sticky follow the page */ }}>
      <ButtonBase
        aria-expanded={isPending ? undefined : isOpen}
        aria-controls={isPending ? undefined : id}
        aria-disabled={isPending}
        onClick={() => !isPending && setWanted(!isOpen)}
        sx={header}
      >
        <Badge icon={icon} verdict={verdict} />
        <Box sx={{ flexGrow: 1, minWidth: 0 }}>
          <Typography variant="titleMedium" component="h2">
            {title}
          </Typography>
          <AnimatedSwitch id={summary} align="center start">
            <Typography variant="bodyMedium" sx={{ color: needsAttention ? leakColor[verdict] : "onSurfaceVariant" }}>
              {summary}
            </Typography>
          </AnimatedSwitch>
        </Box>
        {!isPending && (
          <ExpandIcon color="action" sx={{ transition: "rotate 200ms", rotate: isOpen ? "180deg" : "none" }} />
        )}
      </ButtonBase>
      <Collapse id={id} in={isOpen} unmountOnExit>
        <Box sx={{ display: "grid", gap: 1.5, px: 2, pb: 2 }}>
          <Typography variant="bodyMedium" color="textSecondary">
            {about}
          </Typography>
          {children}
        </Box>
      </Collapse>
    </Card>
  );
}

const header = {
  display: "flex",
  alignItems: "center",
  gap: 1.75,
  width: "100%",
  p: 2,
  textAlign: "start",
  borderRadius: "inherit",
  "&.Mui-focusVisible": { outlineOffset: -3 },
};

const marks: Readonly<Record<LeakVerdict, ReactNode>> = {
  pending: <CircularProgress size={12} thickness={6} color="inherit" />,
  safe: <SafeIcon />,
  unsure: <UnsureIcon />,
  leak: <LeakIcon />,
  unknown: <UnknownIcon />,
};

function Badge({ icon, verdict }: { icon: ReactNode; verdict: LeakVerdict | null }) {
  const tone = leakColor[verdict ?? "pending"];
  return (
    <Box aria-hidden sx={{ position: "relative", flex: "none", color: tone, transition: "color 300ms" }}>
      <Box sx={{ ...disc(44, 22), bgcolor: tint(tone, 14), border: `1.5px solid ${tint(tone, 50)}` }}>{icon}</Box>
      {verdict && (
        <Box sx={corner}>
          <AnimatedSwitch id={verdict}>
            <Box sx={{ display: "grid" }}>{marks[verdict]}</Box>
          </AnimatedSwitch>
        </Box>
      )}
    </Box>
  );
}

const corner = {
  ...disc(20, 18),
  position: "absolute",
  right: -3,
  bottom: -3,
  backgroundColor: color.card,
};
