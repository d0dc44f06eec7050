import { keyframes } from "@emotion/react";
import PowerIcon from "@mui/icons-material/PowerSettingsNewRounded";
import TroubleshootIcon from "@mui/icons-material/TroubleshootRounded";
import VerifiedUserIcon from "@mui/icons-material/VerifiedUserOutlined";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import CircularProgress from "@mui/material/CircularProgress";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { color, tint } from "../../../core/theme/css_colors.ts";
import { disc } from "../../../core/theme/disc.ts";
import { AnimatedSwitch } from "../../../core/widget/motion/animated_switch.tsx";
import { Hint } from "../../../core/widget/text/hint.tsx";
import { traceMinutes } from "../data/trace_session_notifier.ts";
import { PulseDot } from "./pulse_dot.tsx";
import { TimelineStep } from "./timeline_step.tsx";
import { minutesAndSeconds, useTimeLeft } from "./use_time_left.ts";

interface Props {
  /** The end of the running session; none while detailed logging is only offered. */
  until: Date | null;
  isDisconnected: boolean;
  onConnect: () => void;
}

/** Leads the user through catching a problem in the log. */
export function TraceSessionView({ until, isDisconnected, onConnect }: Props) {
  const t = useTranslations().dialogs.crashReport.trace;
  const isOn = until !== null;
  return (
    <Box sx={{ display: "grid", gap: 2 }}>
      <Box sx={[card, isOn ? alert : calm]}>
        <AnimatedSwitch id={isOn ? "on" : "offer"} duration={280} enter={grow} align="center stretch">
          {until ? (
            <Header picture={<Countdown until={until} />} title={t.onTitle} message={t.onMsg} mark={<PulseDot />} />
          ) : (
            <Header picture={<Emblem />} title={t.offerTitle} message={t.offerMsg} />
          )}
        </AnimatedSwitch>
      </Box>
      <Box component="ol" sx={{ m: 0, p: 0, listStyle: "none" }}>
        <TimelineStep
          number={1}
          state={isOn ? "done" : "active"}
          title={t.step1({ minutes: traceMinutes })}
          subtitle={isOn ? undefined : t.step1Msg}
        />
        <TimelineStep
          number={2}
          state={isOn ? "active" : "waiting"}
          title={t.step2}
          subtitle={isOn && !isDisconnected ? t.step2Connected : t.step2Msg}
          action={
            isOn &&
            isDisconnected && (
              <Button variant="tonal" startIcon={<PowerIcon />} onClick={onConnect}>
                {t.connect}
              </Button>
            )
          }
        />
        <TimelineStep number={3} state="waiting" title={t.step3} subtitle={t.step3Msg} isLast />
      </Box>
      {!isOn && <Hint icon={<VerifiedUserIcon fontSize="small" />}>{t.privacy({ minutes: traceMinutes })}</Hint>}
    </Box>
  );
}

interface HeaderProps {
  picture: ReactNode;
  title: string;
  message: string;
  mark?: ReactNode;
}

function Header({ picture, title, message, mark }: HeaderProps) {
  return (
    <Box sx={{ display: "flex", flexWrap: "wrap", alignItems: "center", gap: 2 }}>
      {picture}
      <Box sx={{ flex: "1 1 8em" }}>
        <Typography variant="titleMedium" component="h3" sx={{ fontWeight: 700 }}>
          {mark} {title}
        </Typography>
        <Typography variant="bodyMedium">{message}</Typography>
      </Box>
    </Box>
  );
}

function Emblem() {
  return (
    <Box sx={emblem}>
      <TroubleshootIcon />
    </Box>
  );
}

/** What is left of the session, as a ring and in figures. */
function Countdown({ until }: { until: Date }) {
  const left = useTimeLeft(until);
  return (
    <Box sx={{ flex: "none", display: "grid", placeItems: "center", "& > *": { gridArea: "1 / 1" } }}>
      <CircularProgress
        variant="determinate"
        enableTrackSlot
        color="error"
        size={72}
        thickness={3}
        value={Math.min(100, left / (traceMinutes * 600))}
        aria-hidden
        sx={{ "& .MuiCircularProgress-circle": { transition: "stroke-dashoffset 900ms linear" } }}
      />
      <Box role="timer" sx={{ fontSize: 16, fontWeight: 700, fontVariantNumeric: "tabular-nums" }}>
        {minutesAndSeconds(left)}
      </Box>
    </Box>
  );
}

const grow = keyframes({ from: { opacity: 0, transform: "scale(0.96)" } });

const card = { p: 2, border: 1, borderRadius: 4, transition: "background-color 280ms, border-color 280ms" };
const calm = { bgcolor: "primaryContainer", color: "onPrimaryContainer", borderColor: "primary.main" };
const alert = { bgcolor: "errorContainer", color: "onErrorContainer", borderColor: "error.main" };

const emblem = {
  ...disc(48),
  color: "primary.contrastText",
  background: `linear-gradient(135deg, ${color.primary}, color-mix(in srgb, ${color.primary} 45%, ${color.tertiary}))`,
  boxShadow: `0 4px 16px ${tint(color.primary, 35)}`,
};
