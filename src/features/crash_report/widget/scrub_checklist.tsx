import CheckIcon from "@mui/icons-material/CheckCircleRounded";
import CircleIcon from "@mui/icons-material/RadioButtonUncheckedRounded";
import WarningIcon from "@mui/icons-material/WarningAmberRounded";
import Box from "@mui/material/Box";
import CircularProgress from "@mui/material/CircularProgress";
import { useEffect, useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import type { DiagnosticsBundle } from "../model/diagnostics_bundle.ts";

/** Long enough to read a row, in milliseconds. */
const pace = 800;

/** What is done for the user's privacy, a row at a time; the last one ends when there is a bundle. */
export function ScrubChecklist({ bundle }: { bundle: DiagnosticsBundle | "preparing" }) {
  const t = useTranslations().dialogs.crashReport;
  const [readRows, setReadRows] = useState(0);
  useEffect(() => {
    if (readRows === 2) return;
    const timer = setTimeout(() => setReadRows(readRows + 1), pace);
    return () => clearTimeout(timer);
  }, [readRows]);
  const isPacked = readRows === 2 && bundle !== "preparing";
  return (
    <Box component="ul" sx={{ display: "grid", gap: 0.5, m: 0, p: 0, typography: "bodyMedium" }}>
      <Row label={t.scrubSecrets} state={readRows > 0 ? "done" : "working"} />
      {isPacked && !bundle.encrypted ? (
        <Row label={t.notEncrypted} state="failed" />
      ) : (
        <Row label={t.encryptingLogs} state={isPacked ? "done" : readRows > 0 ? "working" : "waiting"} />
      )}
    </Box>
  );
}

const marks = {
  waiting: <CircleIcon fontSize="inherit" color="disabled" />,
  working: <CircularProgress size="1em" thickness={5} />,
  done: <CheckIcon fontSize="inherit" color="success" />,
  failed: <WarningIcon fontSize="inherit" />,
};

function Row({ label, state }: { label: string; state: keyof typeof marks }) {
  return (
    <Box component="li" sx={[row, state === "waiting" && { opacity: 0.45 }, state === "failed" && warning]}>
      {marks[state]}
      {label}
    </Box>
  );
}

const row = {
  display: "flex",
  alignItems: "center",
  gap: 1,
  transition: "opacity 280ms",
  "& > :first-of-type": { flex: "none" },
};
const warning = { fontWeight: 600, color: "warning.main" };
