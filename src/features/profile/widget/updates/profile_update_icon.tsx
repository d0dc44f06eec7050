import { keyframes } from "@emotion/react";
import CheckCircleIcon from "@mui/icons-material/CheckCircleOutlineRounded";
import ErrorIcon from "@mui/icons-material/ErrorOutlineRounded";
import SyncIcon from "@mui/icons-material/SyncRounded";
import Box from "@mui/material/Box";
import type { ReactNode } from "react";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import type { AsyncValue } from "../../../../core/state/async_value.ts";
import { useWatch } from "../../../../core/state/react.tsx";
import { AnimatedSwitch, popIn } from "../../../../core/widget/motion/animated_switch.tsx";
import { updateProfileNotifierProvider } from "../../notifier/update_profile_notifier.ts";

interface Props {
  /** The profile's. */
  id: string;
  /** What its button shows while nothing happens. */
  idle: ReactNode;
}

/** Shows on a profile's button that it is being updated and, for a moment, how that went. */
export function ProfileUpdateIcon({ id, idle }: Props) {
  const { update, msg } = useTranslations().pages.profiles;
  const step = useWatch(updateProfileNotifierProvider(id), stepOf);
  const icons = {
    idle,
    updating: <SyncIcon titleAccess={update} sx={{ animation: `${turnBack} 1s linear infinite` }} />,
    updated: <CheckCircleIcon titleAccess={msg.update.success} color="success" />,
    failed: <ErrorIcon titleAccess={msg.update.failure} color="error" />,
  };
  return (
    <Box component="span" role="status" sx={{ display: "grid", "& svg": { display: "block" } }}>
      <AnimatedSwitch id={step} duration={300} enter={popIn}>
        {icons[step]}
      </AnimatedSwitch>
    </Box>
  );
}

function stepOf({ kind, value }: AsyncValue<boolean>) {
  if (kind === "loading") return "updating";
  if (kind === "error") return "failed";
  return value ? "updated" : "idle";
}

const turnBack = keyframes({ to: { rotate: "-1turn" } });
