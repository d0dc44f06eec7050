import PassedIcon from "@mui/icons-material/CheckRounded";
import FailedIcon from "@mui/icons-material/CloseRounded";
import SubscriptionIcon from "@mui/icons-material/ConfirmationNumberOutlined";
import ProviderIcon from "@mui/icons-material/DnsOutlined";
import InternetIcon from "@mui/icons-material/PublicRounded";
import DeviceIcon from "@mui/icons-material/SmartphoneRounded";
import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { color, tint } from "../../../../core/theme/css_colors.ts";
import { disc } from "../../../../core/theme/disc.ts";
import { DownloadProblem } from "../../model/download_problem.ts";
import type { Tone } from "./problem_tone.ts";

/** Shows on the way from the device to the provider where a download stopped. */
export function DownloadPath({ problem, tone }: { problem: DownloadProblem; tone: Tone }) {
  const { path, side: sides } = useTranslations().errors.download;
  const { side, failedStop } = DownloadProblem.traits(problem);
  const stops = [
    { label: path.device, icon: <DeviceIcon /> },
    { label: path.internet, icon: <InternetIcon /> },
    side === "subscription"
      ? { label: sides.subscription, icon: <SubscriptionIcon /> }
      : { label: path.provider, icon: <ProviderIcon /> },
  ];
  const failed = failedStop !== undefined && stops[failedStop];
  return (
    <Box sx={{ p: 2, border: 1, borderColor: "outlineVariant", borderRadius: 4 }}>
      <Typography variant="titleSmall" component="h3">
        {path.title}
      </Typography>
      <Box
        {...(failed ? { role: "img", "aria-label": `${path.title}: ${failed.label}` } : { "aria-hidden": true })}
        sx={{ display: "grid", gridTemplateColumns: "repeat(3, 1fr)", pt: 2 }}
      >
        {stops.map(({ label, icon }, index) => (
          <Stop key={label} {...{ label, icon, tone }} state={stateOf(index, failedStop)} />
        ))}
      </Box>
    </Box>
  );
}

type StopState = "passed" | "failed" | "unknown";

function stateOf(stop: number, failedStop: number | undefined): StopState {
  if (failedStop === undefined || stop > failedStop) return "unknown";
  return stop === failedStop ? "failed" : "passed";
}

interface StopProps {
  label: string;
  icon: ReactNode;
  state: StopState;
  tone: Tone;
}

function Stop({ label, icon, state, tone }: StopProps) {
  const accent = { passed: color.success, failed: tone.accent, unknown: color.outline }[state];
  const isFailed = state === "failed";
  return (
    <Box sx={{ position: "relative", display: "grid", justifyItems: "center", gap: 1, textAlign: "center" }}>
      <Box sx={{ ...line, bgcolor: tint(accent, state === "unknown" ? 30 : 80) }} />
      <Box
        sx={{
          ...disc(44),
          position: "relative",
          bgcolor: isFailed ? accent : `color-mix(in srgb, ${accent} 12%, ${color.surfaceContainerHigh})`,
          color: isFailed ? tone.container : accent,
        }}
      >
        {icon}
        {state !== "unknown" && (
          <Box sx={{ ...mark, bgcolor: accent }}>{isFailed ? <FailedIcon /> : <PassedIcon />}</Box>
        )}
      </Box>
      <Typography
        variant="labelMedium"
        sx={{ px: 0.5, color: isFailed ? accent : "onSurfaceVariant", fontWeight: isFailed ? 700 : undefined }}
      >
        {label}
      </Typography>
    </Box>
  );
}

/** From the stop before to this one. */
const line = {
  position: "absolute",
  top: 21,
  left: "calc(-50% + 22px)",
  right: "calc(50% + 22px)",
  height: 2,
  "div:first-of-type > &": { display: "none" },
} as const;

const mark = {
  ...disc(18, 14),
  position: "absolute",
  right: -4,
  bottom: -4,
  border: `2px solid ${color.surfaceContainerHigh}`,
  boxSizing: "content-box",
  color: color.surfaceContainerHigh,
} as const;
