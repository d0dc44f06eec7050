/*
 * Lays out the log page: the list in the middle, actions above it and filters below. Taps and
 * typing go to the overview notifier, and its changed state comes back through `useWatch`. The
 * page also tells the notifier when it is on screen, so that the notifier needn't follow the log
 * unseen. The records themselves aren't passed down from here, which keeps a busy log from
 * redrawing the controls around the list.
 */
import ClearAllIcon from "@mui/icons-material/ClearAllRounded";
import FilterIcon from "@mui/icons-material/FilterListRounded";
import PauseIcon from "@mui/icons-material/PauseRounded";
import PlayIcon from "@mui/icons-material/PlayArrowRounded";
import ReportIcon from "@mui/icons-material/ReportProblemOutlined";
import ShareIcon from "@mui/icons-material/ShareRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import Chip from "@mui/material/Chip";
import IconButton from "@mui/material/IconButton";
import Tooltip from "@mui/material/Tooltip";
import { useEffect } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { bottomSheetsNotifierProvider } from "../../../core/router/bottom_sheets/bottom_sheets_notifier.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { SearchField } from "../../../core/widget/inputs/search_field.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import { logsOverviewNotifierProvider } from "../notifier/logs_overview_notifier.ts";
import { CoreLevelChip } from "../widget/core_level_chip.tsx";
import { LogFilterBar } from "../widget/log_filter_bar.tsx";
import { LogList } from "../widget/log_list.tsx";

/** What the app and its core have to say, as it happens. */
export default function LogsPage() {
  const { common, pages } = useTranslations();
  // Needed only in click handlers, which read a provider at the moment of the tap and so don't
  // subscribe the page to it.
  const app = useContainer();
  // The bar and the filters aren't drawn again for new records.
  const { paused, text, category, minLevel } = useWatch(logsOverviewNotifierProvider, ({ logs, ...rest }) => rest);
  const notifier = useWatch(logsOverviewNotifierProvider.notifier);
  // The notifier can outlive a visit to this page, so it has to be told of both coming and going.
  // On return it catches up at once unless it is paused.
  useEffect(() => {
    notifier.setVisible(true);
    return () => notifier.setVisible(false); // another page lies on this one, or none any more
  }, [notifier]);
  // The first action shows what a tap will do and not the present state: while paused it offers to
  // resume. Clearing empties the ring itself and not just this view, so the records are gone for
  // sharing too.
  return (
    <PageScaffold
      title={pages.logs.title}
      actions={
        <>
          <BufferChip />
          <Tooltip title={paused ? common.resume : common.pause}>
            <IconButton onClick={() => (paused ? notifier.resume() : notifier.pause())}>
              {paused ? <PlayIcon data-directed /> : <PauseIcon />}
            </IconButton>
          </Tooltip>
          <Tooltip title={common.clear}>
            <IconButton onClick={() => notifier.clear()}>
              <ClearAllIcon />
            </IconButton>
          </Tooltip>
          <Tooltip title={common.share}>
            <IconButton edge="end" onClick={() => app.read(bottomSheetsNotifierProvider).showLogsShare()}>
              <ShareIcon />
            </IconButton>
          </Tooltip>
        </>
      }
      footer={
        <Box sx={footer}>
          <Box sx={filters}>
            <SearchField
              icon={<FilterIcon />}
              hint={common.filter}
              value={text}
              onChange={(query) => notifier.filterText(query)}
            />
            <Button
              variant="tonal"
              startIcon={<ReportIcon />}
              onClick={() => app.read(dialogNotifierProvider).showReportProblem()}
            >
              {pages.logs.fullReport}
            </Button>
            <LogFilterBar
              category={category}
              minLevel={minLevel}
              onCategory={(choice) => notifier.filterCategory(choice)}
              onLevel={(choice) => notifier.filterLevel(choice)}
            />
            <CoreLevelChip />
          </Box>
        </Box>
      }
    >
      <LogList />
    </PageScaffold>
  );
}

/**
 * Styles may stand below the component because it reads them only when it renders, after the whole
 * module has run.
 */
const footer = { bgcolor: "background.default", borderTop: 1, borderColor: "outlineVariant" };

/** The field takes a line of its own on phones. */
const filters = {
  display: "flex",
  flexWrap: "wrap",
  alignItems: "center",
  gap: 1,
  maxWidth: 840,
  mx: "auto",
  px: 2,
  py: 1,
  "& > .MuiTextField-root": { flex: "1 1 100%", "@media (min-width: 820px)": { flexBasis: 200 } },
};

/**
 * The chip goes through these in order and then begins again. A new first size should also replace
 * the fallback of 1000 in `BufferChip`.
 */
const sizes = [1000, 2500, 5000];

/** How many records are kept; each tap takes the next size. */
function BufferChip() {
  const { buffer } = useTranslations().pages.logs;
  // The shown size is the stored preference. A tap changes the ring's capacity first and the
  // preference after it, and that second step redraws the chip.
  const size = useWatch(Preferences.logBufferSize);
  const notifier = useWatch(logsOverviewNotifierProvider.notifier);
  // From 1000 at index 0 the next is 2500, and from 5000 the index (2 + 1) % 3 = 0 leads back to
  // 1000. A stored size that isn't in the list has index -1 and so also goes to 1000. The index is
  // always within the list, so the fallback only satisfies the type.
  const next = sizes[(sizes.indexOf(size) + 1) % sizes.length] ?? 1000;
  // Name and size are separate elements so that narrow screens can stack them and shorten the name
  // alone. `bdi` keeps the digits from being reordered within right-to-left text.
  return (
    <Chip
      onClick={() => notifier.setCapacity(next)}
      sx={stackedOnPhones}
      label={
        <>
          <span>{buffer}</span> <bdi>{size}</bdi>
        </>
      }
    />
  );
}

/** A phone's bar has no room for name and size side by side. */
const stackedOnPhones = {
  "@media (max-width: 599px)": {
    minWidth: 0,
    "& .MuiChip-label": { display: "grid", px: 1, py: 0.25, textAlign: "center", lineHeight: 1.2 },
    "& .MuiChip-label > span": { typography: "labelSmall", overflow: "hidden", textOverflow: "ellipsis" },
  },
};
