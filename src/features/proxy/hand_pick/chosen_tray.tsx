import CheckIcon from "@mui/icons-material/CheckCircleRounded";
import NoneIcon from "@mui/icons-material/RadioButtonUncheckedRounded";
import Box from "@mui/material/Box";
import Chip from "@mui/material/Chip";
import Typography from "@mui/material/Typography";
import { useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { visibleTag } from "../../../singbox/model/outbound_tags.ts";
import { isValidDelay } from "../model/outbound_info_card.ts";
import { delayColor } from "../model/speed_text.ts";
import type { Candidate } from "./candidate.ts";
import type { KeepTagsNotifier, KeepTagsState } from "./keep_tags_notifier.ts";

interface Props {
  state: KeepTagsState;
  picker: KeepTagsNotifier;
  /** It speaks of a list above. */
  hasHint: boolean;
}

/** How many are chosen, and those of them that the list doesn't show. */
export function ChosenTray({ state, picker, hasHint }: Props) {
  const { allShown, chosenHint, statusChosen } = useTranslations().dialogs.keepTags;
  const { candidates, chosen, shown } = state;
  const listed = new Set(shown);
  const hidden = candidates.filter((candidate) => chosen.has(candidate.tag) && !listed.has(candidate));
  const isAny = chosen.size > 0;
  return (
    <Box sx={{ ...tray, ...(isAny && { bgcolor: "primaryContainer", color: "onPrimaryContainer" }) }}>
      {isAny ? <CheckIcon /> : <NoneIcon />}
      <Typography variant="labelLarge" noWrap sx={{ flex: "none" }}>
        {statusChosen} · {chosen.size}
      </Typography>
      {hidden.length > 0 && <HiddenOnes hidden={hidden} onRemove={(tag) => picker.toggle(tag)} />}
      {hidden.length === 0 && hasHint && (
        <Typography variant="bodySmall" component="div" sx={hint}>
          <span>{isAny ? allShown : chosenHint}</span>
        </Typography>
      )}
    </Box>
  );
}

const tray = {
  display: "flex",
  alignItems: "center",
  gap: 1,
  minHeight: 48,
  px: 1.5,
  borderRadius: 4,
  bgcolor: "surfaceContainerHighest",
  transition: "background-color 200ms",
};

/** Left out where it doesn't fit: it would go to a second line, which is cut off. */
const hint = {
  flex: 1,
  display: "flex",
  flexWrap: "wrap",
  height: "1lh",
  overflow: "hidden",
  "&::before": { content: '""', height: "1lh" },
  "& > span": { flex: "none" },
};

/** So many more are drawn each time that the user comes near the end: there may be thousands. */
const batch = 20;

function HiddenOnes({ hidden, onRemove }: { hidden: readonly Candidate[]; onRemove: (tag: string) => void }) {
  const { notShown } = useTranslations().dialogs.keepTags;
  const [count, setCount] = useState(batch);
  return (
    <Box
      onScroll={({ currentTarget: { scrollLeft, clientWidth, scrollWidth } }) => {
        const isNearEnd = Math.abs(scrollLeft) + 2 * clientWidth > scrollWidth;
        if (isNearEnd && count < hidden.length) setCount(count + batch);
      }}
      sx={{
        display: "flex",
        alignItems: "center",
        gap: 0.75,
        minWidth: 0,
        py: 1,
        overflowX: "auto",
        "&::-webkit-scrollbar": { display: "none" },
      }}
    >
      <Typography variant="bodySmall" sx={{ flex: "none" }}>
        {notShown}
      </Typography>
      {hidden.slice(0, count).map(({ tag, info, status }) => {
        const remove = () => onRemove(tag);
        const delay = info?.urlTestDelay ?? 0;
        return (
          <Chip
            key={tag}
            label={
              <>
                <bdi>{info?.tagDisplay || visibleTag(tag) || tag}</bdi>
                {isValidDelay(delay) && (
                  <Box
                    component="b"
                    sx={{ ml: 0.75, color: `${delayColor(delay)}.main`, fontVariantNumeric: "tabular-nums" }}
                  >
                    {delay}
                  </Box>
                )}
              </>
            }
            onClick={remove} // a remote control doesn't reach the small icon
            onDelete={remove}
            sx={{ flex: "none", maxWidth: 240, color: "inherit", opacity: status === "paused" ? 0.6 : 1 }}
          />
        );
      })}
    </Box>
  );
}
