/*
 * Draws two floating buttons, one for speed tests and one for pings, and hands each tap to the
 * picker. Which of them is enabled follows from whether the shown or chosen proxies have an
 * `info`.
 */
import BoltIcon from "@mui/icons-material/BoltRounded";
import SpeedIcon from "@mui/icons-material/SpeedRounded";
import Box from "@mui/material/Box";
import Fab from "@mui/material/Fab";
import Tooltip from "@mui/material/Tooltip";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import type { KeepTagsNotifier, KeepTagsState } from "./keep_tags_notifier.ts";

/** They lie over the end of the list; a remote control reaches one after the other from the end of every row. */
export function TestButtons({ state, picker }: { state: KeepTagsState; picker: KeepTagsNotifier }) {
  const { pages } = useTranslations();
  const { candidates, chosen, shown } = state;
  const isAnyShown = shown.some(({ info }) => info);
  // A speed test is also possible for chosen proxies that the list doesn't show at the moment,
  // whereas a ping needs one that is shown.
  const isAny = isAnyShown || candidates.some(({ info, tag }) => info && chosen.has(tag));
  return (
    <Box sx={testButtons}>
      <Tooltip title={pages.proxies.speedTest.title} placement="left">
        <Fab data-main-action size="small" disabled={!isAny} onClick={() => picker.speedTest()}>
          <SpeedIcon />
        </Fab>
      </Tooltip>
      <Tooltip title={pages.proxies.testDelay} placement="left">
        <Fab data-main-action disabled={!isAnyShown} onClick={() => picker.ping()}>
          <BoltIcon />
        </Fab>
      </Tooltip>
    </Box>
  );
}

/**
 * The box ignores the pointer so that rows beneath its empty parts can still be tapped; its
 * children take the pointer back for themselves.
 */
const testButtons = {
  position: "sticky",
  bottom: 0,
  zIndex: 1,
  display: "grid",
  justifyItems: "end",
  gap: 1.5,
  mt: "auto",
  py: 2,
  pointerEvents: "none",
  "& > *": { pointerEvents: "auto" },
};
