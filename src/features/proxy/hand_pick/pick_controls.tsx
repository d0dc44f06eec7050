/*
 * Draws the upper part of the dialog: title and count, search and sorting, filters, and the
 * buttons that act on the whole list. What it shows comes from the notifier's state, and each
 * input calls the notifier, which publishes the next state. Depending on whether a core is live
 * and has proxies asleep, a card to connect or a note to wake them follows at the end.
 */
import ArrowDownIcon from "@mui/icons-material/ArrowDownwardRounded";
import ArrowUpIcon from "@mui/icons-material/ArrowUpwardRounded";
import AsleepIcon from "@mui/icons-material/BedtimeRounded";
import OrderIcon from "@mui/icons-material/FormatListNumberedRounded";
import SearchIcon from "@mui/icons-material/SearchRounded";
import SignalIcon from "@mui/icons-material/SignalCellularAltRounded";
import SunIcon from "@mui/icons-material/WbSunnyRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import DialogTitle from "@mui/material/DialogTitle";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { SearchField } from "../../../core/widget/inputs/search_field.tsx";
import { KeepTopCountPill } from "../keep_top/keep_top_count_pill.tsx";
import { SortMenu } from "../widget/list/proxies_menus.tsx";
import { NoteBox } from "../widget/warnings/note_box.tsx";
import { type CandidateSort, candidateSorts } from "./candidate_filter.ts";
import { ConnectCard } from "./connect_card.tsx";
import type { KeepTagsNotifier, KeepTagsState } from "./keep_tags_notifier.ts";
import { PickFilters } from "./pick_filters.tsx";

interface Props {
  /**
   * A snapshot to be read here, never changed: a change goes through the picker and comes back as
   * a new state.
   */
  state: KeepTagsState;
  picker: KeepTagsNotifier;
}

/** All that decides what the list shows, and what can be done with it as a whole. */
export function PickControls({ state, picker }: Props) {
  const texts = useTranslations().dialogs.keepTags;
  // The notifier wakes sleeping proxies by itself when it first finds the core live, so the note
  // with the wake button is for when that didn't hold, say because the tunnel refused. The button
  // that picks the fastest needs a live core, as it goes by what the core has reported.
  const { asleep, candidates, chosen, isLive, isWoken, query, shown, sort } = state;
  // Selecting all adds the shown proxies to the chosen ones, so picks can be gathered over several
  // searches, whereas selecting the fastest replaces them. With 3 chosen and 5 others shown, all
  // makes 8.
  return (
    <>
      <Header chosen={chosen.size} total={candidates.length} />
      <Box sx={searchRow}>
        <SearchField
          icon={<SearchIcon />}
          hint={texts.search}
          value={query}
          onChange={(text) => picker.setQuery(text)}
        />
        <CandidateSortMenu current={sort} onPick={(next) => picker.setSort(next)} />
      </Box>
      <PickFilters state={state} picker={picker} />
      <Box sx={{ display: "flex", flexWrap: "wrap", alignItems: "center", mx: -1 }}>
        <Button disabled={shown.length === 0} onClick={() => picker.selectAll()}>
          {texts.all}
        </Button>
        {isLive && <Button onClick={() => picker.selectFastest(10)}>{texts.selectFastest({ n: 10 })}</Button>}
        <Button disabled={chosen.size === 0} onClick={() => picker.clear()}>
          {texts.none}
        </Button>
        <Typography variant="bodyMedium" color="textSecondary" sx={{ ml: "auto", px: 1 }}>
          {texts.shown({ n: shown.length })}
        </Typography>
      </Box>
      {!isLive && <ConnectCard />}
      {isLive && asleep > 0 && !isWoken && (
        <NoteBox tone="primary" icon={<AsleepIcon />} title={texts.paused({ n: asleep })}>
          <Button color="inherit" startIcon={<SunIcon />} onClick={() => picker.wake()}>
            {texts.wake}
          </Button>
        </NoteBox>
      )}
    </>
  );
}

/** Stays in sight when the controls scroll away with the list. */
const searchRow = {
  position: "sticky",
  top: 0,
  zIndex: 1,
  display: "flex",
  gap: 0.5,
  py: 0.5,
  bgcolor: "var(--surface)",
};

/**
 * Takes the counts of the whole profile, not of the list: with 3 of 40 chosen and 5 shown, the
 * pill gets 3 and 40, and the 5 stands beside the buttons.
 */
function Header({ chosen, total }: { chosen: number; total: number }) {
  const { title, hint } = useTranslations().dialogs.keepTags;
  return (
    <Box sx={{ display: "flex", alignItems: "center", gap: 1.5, pt: 3 }}>
      <Box sx={{ flexGrow: 1, minWidth: 0 }}>
        <DialogTitle sx={{ p: 0 }}>{title}</DialogTitle>
        <Typography variant="bodyMedium" color="textSecondary">
          {hint}
        </Typography>
      </Box>
      <KeepTopCountPill kept={chosen} total={total} />
    </Box>
  );
}

/**
 * Keyed by the sort itself, so a new sort needs an entry here and one among the names in the menu
 * below.
 */
const sortIcons = {
  profile: <OrderIcon fontSize="small" />,
  ping: <SignalIcon fontSize="small" />,
  download: <ArrowDownIcon fontSize="small" />,
  upload: <ArrowUpIcon fontSize="small" />,
};

/**
 * Takes its order from the list of sorts, while titles and icons are looked up by key, so
 * reordering the menu means changing that list.
 */
function CandidateSortMenu({ current, onPick }: { current: CandidateSort; onPick: (sort: CandidateSort) => void }) {
  const { sort: title, sortProfile, sortPing, sortDownload, sortUpload } = useTranslations().dialogs.keepTags;
  const names = { profile: sortProfile, ping: sortPing, download: sortDownload, upload: sortUpload };
  const items = candidateSorts.map((sort) => ({
    title: names[sort],
    icon: sortIcons[sort],
    isSelected: sort === current,
    // Sorting changes the order alone: what is shown, chosen and counted stays the same.
    onTap: () => onPick(sort),
  }));
  return <SortMenu title={title} items={items} />;
}
