import ArrowDownIcon from "@mui/icons-material/ArrowDownwardRounded";
import ArrowUpIcon from "@mui/icons-material/ArrowUpwardRounded";
import AsleepIcon from "@mui/icons-material/BedtimeRounded";
import CheckIcon from "@mui/icons-material/CheckRounded";
import OrderIcon from "@mui/icons-material/FormatListNumberedRounded";
import SearchIcon from "@mui/icons-material/SearchRounded";
import SignalIcon from "@mui/icons-material/SignalCellularAltRounded";
import SortIcon from "@mui/icons-material/SortRounded";
import SunIcon from "@mui/icons-material/WbSunnyRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import DialogTitle from "@mui/material/DialogTitle";
import IconButton from "@mui/material/IconButton";
import Tooltip from "@mui/material/Tooltip";
import Typography from "@mui/material/Typography";
import useMediaQuery from "@mui/material/useMediaQuery";
import { useEffect, useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import type { Close } from "../../../core/router/overlays.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { AdaptiveMenu } from "../../../core/widget/adaptive_menu.tsx";
import { SearchField } from "../../connections/widget/search_field.tsx";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";
import { KeepTopCountPill } from "../keep_top/keep_top_count_pill.tsx";
import { Note } from "../keep_top/keep_top_notes.tsx";
import type { ProfileProxy } from "../model/profile_proxy.ts";
import { type CandidateSort, candidateSorts } from "./candidate_filter.ts";
import { CandidateList, TestButtons } from "./candidate_list.tsx";
import { ChosenTray } from "./chosen_tray.tsx";
import { ConnectCard } from "./connect_card.tsx";
import { keepTagsNotifierProvider } from "./keep_tags_notifier.ts";
import { PickFilters } from "./pick_filters.tsx";

interface Props {
  profile: ProfileEntity;
  proxies: readonly ProfileProxy[];
  close: Close<readonly string[]>;
}

/** Lets the user choose the proxies of a profile that alone run from then on. */
export default function KeepTagsDialog({ profile, proxies, close }: Props) {
  const { common, dialogs } = useTranslations();
  const texts = dialogs.keepTags;
  const [provider] = useState(() => keepTagsNotifierProvider(profile, proxies));
  const state = useWatch(provider);
  const picker = useWatch(provider.notifier);
  useEffect(() => () => picker.leave(), [picker]);
  const hasTwoColumns = useMediaQuery(`(min-width: 656px) and ${tall}`);
  const { asleep, chosen, isLive, isWoken, query, shown } = state;
  return (
    <Box sx={frame}>
      <Box sx={scroller}>
        <Box sx={controls}>
          <Header chosen={chosen.size} total={proxies.length} />
          <Box sx={searchRow}>
            <SearchField
              icon={<SearchIcon />}
              hint={texts.search}
              value={query}
              onChange={(text) => picker.setQuery(text)}
            />
            <SortMenu current={state.sort} onPick={(sort) => picker.setSort(sort)} />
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
            <Note
              tone="primary"
              icon={<AsleepIcon />}
              button={
                <Button color="inherit" startIcon={<SunIcon />} onClick={() => picker.wake()}>
                  {texts.wake}
                </Button>
              }
            >
              <Typography variant="bodyMedium">{texts.paused({ n: asleep })}</Typography>
            </Note>
          )}
        </Box>
        <Box sx={list}>
          {shown.length === 0 ? (
            <Typography color="textSecondary" sx={{ m: "auto", p: 3 }}>
              {texts.noMatch}
            </Typography>
          ) : (
            <CandidateList state={state} picker={picker} columns={hasTwoColumns ? 2 : 1} />
          )}
          {isLive && <TestButtons state={state} picker={picker} />}
        </Box>
      </Box>
      <Box sx={footer}>
        <ChosenTray state={state} picker={picker} />
        <Box sx={{ display: "flex", flexWrap: "wrap", justifyContent: "end", gap: 1 }}>
          <Button onClick={() => close()}>{common.cancel}</Button>
          <Button
            variant="contained"
            startIcon={<CheckIcon />}
            disabled={chosen.size === 0}
            onClick={() => close(picker.confirm())}
          >
            {texts.run({ n: chosen.size })}
          </Button>
        </Box>
      </Box>
    </Box>
  );
}

function Header({ chosen, total }: { chosen: number; total: number }) {
  const { title, hint } = useTranslations().dialogs.keepTags;
  return (
    <Box sx={{ display: "flex", alignItems: "center", gap: 1.5 }}>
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

const sortIcons = {
  profile: <OrderIcon fontSize="small" />,
  ping: <SignalIcon fontSize="small" />,
  download: <ArrowDownIcon fontSize="small" />,
  upload: <ArrowUpIcon fontSize="small" />,
};

function SortMenu({ current, onPick }: { current: CandidateSort; onPick: (sort: CandidateSort) => void }) {
  const { sort: title, sortProfile, sortPing, sortDownload, sortUpload } = useTranslations().dialogs.keepTags;
  const names = { profile: sortProfile, ping: sortPing, download: sortDownload, upload: sortUpload };
  return (
    <AdaptiveMenu
      items={candidateSorts.map((sort) => ({
        title: names[sort],
        icon: sortIcons[sort],
        trailing: sort === current && <CheckIcon fontSize="small" />,
        onTap: () => onPick(sort),
      }))}
      builder={(toggle) => (
        <Tooltip title={title}>
          <IconButton onClick={toggle}>
            <SortIcon data-directed />
          </IconButton>
        </Tooltip>
      )}
    />
  );
}

/** Where the height is short, as on a TV, the list has a side of its own. */
const tall = "(min-height: 761px)";
const beside = "@media (min-width: 700px) and (max-height: 760px)";

const frame = {
  flex: 1,
  minHeight: 0,
  display: "flex",
  flexDirection: "column",
  [beside]: {
    display: "grid",
    grid: '"controls list" minmax(0, 1fr) "footer list" auto / minmax(0, 5fr) minmax(0, 6fr)',
  },
};
const column = { display: "flex", flexDirection: "column" };
const scroller = {
  ...column,
  flex: 1,
  minHeight: 0,
  gap: 1.5,
  pt: 3,
  px: 2,
  overflowY: "auto",
  scrollPaddingTop: "72px", // below the search
  [beside]: { display: "contents" },
};
const controls = {
  display: "contents",
  [beside]: { ...column, gridArea: "controls", gap: 1.5, pt: 3, px: 2, overflowY: "auto" },
};
const searchRow = {
  position: "sticky",
  top: 0,
  zIndex: 1,
  display: "flex",
  gap: 0.5,
  py: 0.5,
  bgcolor: "var(--surface)",
};
const list = {
  ...column,
  flexGrow: 1,
  [beside]: { gridArea: "list", py: 2, pr: 2, overflowY: "auto" },
};
const footer = { display: "grid", gap: 1.5, p: 2, [beside]: { gridArea: "footer" } };
