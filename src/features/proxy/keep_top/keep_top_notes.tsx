import MoonIcon from "@mui/icons-material/BedtimeRounded";
import BoltIcon from "@mui/icons-material/BoltRounded";
import RefreshIcon from "@mui/icons-material/RefreshRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { RunButton } from "../../network_check/widget/run_button.tsx";

/** The choice of countries costs speed. */
export function FasterElsewhere({ count, onTap }: { count: number; onTap: () => void }) {
  const { fasterElsewhere, anyRegion } = useTranslations().pages.proxies.keepTop;
  return (
    <Note tone="primary" icon={<BoltIcon />} button={<Button onClick={onTap}>{anyRegion}</Button>}>
      <Typography variant="bodyMedium">{fasterElsewhere({ n: count })}</Typography>
    </Note>
  );
}

interface RestingNoteProps {
  count: number;
  /** How many are still being tested again. */
  testing: number;
  onTest: () => void;
}

/** Explains why most proxies sleep. */
export function RestingNote({ count, testing, onTest }: RestingNoteProps) {
  const { restingTitle, restingWhy, retest, retesting } = useTranslations().pages.proxies.keepTop;
  return (
    <Note
      tone="secondary"
      icon={<MoonIcon />}
      button={
        <RunButton variant="text" icon={<RefreshIcon />} isRunning={testing > 0} onClick={onTest}>
          {testing > 0 ? retesting({ n: testing }) : retest}
        </RunButton>
      }
    >
      <Typography variant="labelLarge">{restingTitle({ n: count })}</Typography>
      <Typography variant="bodyMedium">{restingWhy}</Typography>
    </Note>
  );
}

interface NoteProps {
  tone: "primary" | "secondary";
  icon: ReactNode;
  button: ReactNode;
  children: ReactNode;
}

export function Note({ tone, icon, button, children }: NoteProps) {
  const colors =
    tone === "primary"
      ? { bgcolor: "primaryContainer", color: "onPrimaryContainer" }
      : { bgcolor: "secondaryContainer", color: "onSecondaryContainer" };
  return (
    <Box sx={{ display: "flex", gap: 1.5, p: 1.5, borderRadius: 4, ...colors }}>
      {icon}
      <Box sx={{ flexGrow: 1, minWidth: 0 }}>
        {children}
        <Box sx={{ ml: -1.5 }}>{button}</Box>
      </Box>
    </Box>
  );
}
