/*
 * Lets the user narrow or widen the recent log and then copy it or export it to a file. It begins
 * with the log page's filter but changes only its own copy. The number on display and both buttons
 * use the same filtered list, so what goes out is what was counted. Masking secrets and reporting
 * success or failure are left to the sharing code.
 */
import ContentCopyIcon from "@mui/icons-material/ContentCopyRounded";
import DownloadIcon from "@mui/icons-material/DownloadRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import Typography from "@mui/material/Typography";
import { useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { logRing } from "../../../core/logger/log_ring.ts";
import { useContainer } from "../../../core/state/react.tsx";
import { SheetHeader } from "../../../core/widget/sheets/sheet_header.tsx";
import { logSharingProvider } from "../notifier/log_sharing.ts";
import { type LogFilter, logsOverviewNotifierProvider } from "../notifier/logs_overview_notifier.ts";
import { LogFilterBar } from "../widget/log_filter_bar.tsx";

/** Takes out what the logs page shows, or more or less of it; the page's own filter stays as it is. */
export default function LogsRecentModal({ close }: { close: () => void }) {
  const { common, pages } = useTranslations();
  const app = useContainer();
  // The function runs on the first render only, and `read` doesn't subscribe, so later changes on
  // the page don't reach this sheet. Its text filter is taken over as well and goes on applying
  // here, although only category and level can be changed.
  const [filter, setFilter] = useState<LogFilter>(() => app.read(logsOverviewNotifierProvider));
  const { category, minLevel, text } = filter;
  // Taken from the ring again at each render, so a changed filter takes effect at once. Records
  // that arrive in between don't redraw the sheet and are counted from the next render on.
  const logs = logRing.view(category, minLevel, text);
  const sharing = app.read(logSharingProvider);
  return (
    <>
      <SheetHeader title={pages.logs.recentLogs} />
      <Box sx={{ display: "flex", flexWrap: "wrap", gap: 1, px: 1 }}>
        <LogFilterBar
          category={category}
          minLevel={minLevel}
          onCategory={(choice) => setFilter({ ...filter, category: choice })}
          onLevel={(choice) => setFilter({ ...filter, minLevel: choice })}
        />
      </Box>
      <Typography role="status" color="textSecondary" sx={{ px: 1, py: 2 }}>
        {pages.logs.linesMatch({ count: logs.length })}
      </Typography>
      <Box sx={{ display: "grid", gap: 1 }}>
        <Button
          variant="contained"
          startIcon={<ContentCopyIcon />}
          onClick={() => {
            // Copying doesn't depend on the open sheet: the list is already taken, and the outcome
            // appears as a toast.
            close();
            void sharing.copy(logs);
          }}
        >
          {common.addToClipboard}
        </Button>
        <Button
          variant="outlined"
          startIcon={<DownloadIcon />}
          onClick={() => {
            // The sheet goes first because the export leads to another surface: the system's
            // sharing, or on a TV a dialog.
            close();
            void sharing.exportToFile(logs);
          }}
        >
          {pages.logs.exportToFile}
        </Button>
      </Box>
    </>
  );
}
