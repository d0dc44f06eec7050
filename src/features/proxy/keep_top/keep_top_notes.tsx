/*
 * Two notes for the keep-top card, each with one button: one tells that faster proxies lie outside
 * the chosen countries, the other why proxies rest. They hold no state; the caller decides when
 * they appear, supplies the counts and handles the taps.
 */
import MoonIcon from "@mui/icons-material/BedtimeRounded";
import BoltIcon from "@mui/icons-material/BoltRounded";
import RefreshIcon from "@mui/icons-material/RefreshRounded";
import Button from "@mui/material/Button";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { RunButton } from "../../../core/widget/inputs/run_button.tsx";
import { NoteBox } from "../widget/warnings/note_box.tsx";

/** The choice of countries costs speed. */
export function FasterElsewhere({ count, onTap }: { count: number; onTap: () => void }) {
  const { fasterElsewhere, anyRegion } = useTranslations().pages.proxies.keepTop;
  return (
    <NoteBox tone="primary" icon={<BoltIcon />} title={fasterElsewhere({ n: count })}>
      <Button color="inherit" onClick={onTap}>
        {anyRegion}
      </Button>
    </NoteBox>
  );
}

/**
 * `count` is the number of resting proxies, while `testing` may include running ones, since a new
 * test covers the whole group.
 */
interface RestingNoteProps {
  count: number;
  /** How many are still being tested again. */
  testing: number;
  onTest: () => void;
}

/** Explains why most proxies sleep. */
export function RestingNote({ count, testing, onTest }: RestingNoteProps) {
  const { restingTitle, restingWhy, retest, retesting } = useTranslations().pages.proxies.keepTop;
  // `testing` drives both the button's running state and its label, so the two cannot disagree. At
  // 0 the plain label returns.
  return (
    <NoteBox tone="secondary" icon={<MoonIcon />} title={restingTitle({ n: count })}>
      <Typography variant="bodyMedium">{restingWhy}</Typography>
      <RunButton variant="text" icon={<RefreshIcon />} isRunning={testing > 0} onClick={onTest}>
        {testing > 0 ? retesting({ n: testing }) : retest}
      </RunButton>
    </NoteBox>
  );
}
