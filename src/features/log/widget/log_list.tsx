import ContentCopyIcon from "@mui/icons-material/ContentCopyRounded";
import Box from "@mui/material/Box";
import ListItemIcon from "@mui/material/ListItemIcon";
import Menu from "@mui/material/Menu";
import MenuItem from "@mui/material/MenuItem";
import { type ReactNode, useCallback, useDeferredValue, useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import type { LogRecord } from "../../../core/logger/log_record.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { useBack } from "../../../core/widget/focus/back.ts";
import { LazyList } from "../../../core/widget/lists/lazy_list.tsx";
import { logSharingProvider } from "../notifier/log_sharing.ts";
import { logsOverviewNotifierProvider } from "../notifier/logs_overview_notifier.ts";
import { LogRow, type MenuPlace } from "./log_row.tsx";
import { useStickToEnd } from "./use_stick_to_end.ts";

/** The newest record comes last, and stays in sight unless the user has scrolled away from it. */
export function LogList() {
  const { common } = useTranslations();
  const { logs } = useWatch(logsOverviewNotifierProvider);
  const sharing = useWatch(logSharingProvider);
  const content = useStickToEnd(logs);
  const [chosen, setChosen] = useState<{ record: LogRecord; place: MenuPlace }>();
  const close = () => setChosen(undefined);
  useBack(close, !!chosen);
  const drawRow = useCallback(
    (record: LogRecord) => <LogRow record={record} onMenu={(_, place) => setChosen({ record, place })} />,
    [],
  );
  return (
    <Box ref={content} sx={{ flexGrow: 1, display: "grid", alignContent: logs.length > 0 ? "start" : "center" }}>
      {logs.length > 0 ? (
        <Rows logs={logs}>{drawRow}</Rows>
      ) : (
        <Box sx={{ py: 4, textAlign: "center", color: "onSurfaceVariant" }}>{common.empty}</Box>
      )}
      {chosen && (
        <Menu open onClose={close} anchorReference="anchorPosition" anchorPosition={chosen.place}>
          <MenuItem
            onClick={() => {
              close();
              void sharing.copy([chosen.record]);
            }}
          >
            <ListItemIcon>
              <ContentCopyIcon fontSize="small" />
            </ListItemIcon>
            {common.addToClipboard}
          </MenuItem>
        </Menu>
      )}
    </Box>
  );
}

function Rows({ logs, children }: { logs: readonly LogRecord[]; children: (record: LogRecord) => ReactNode }) {
  // The list begins at its head and jumps to its end at once. Only then are its rows drawn, in the background.
  const isDrawn = useDeferredValue(true, false);
  return (
    <LazyList items={logs} keyOf={keyOf} rowHeight={rowHeight} gap={0} isTail>
      {isDrawn ? children : placeOfRow}
    </LazyList>
  );
}

const rowHeight = 53;
const placeOfRow = () => <div style={{ height: rowHeight }} />;

const keys = new WeakMap<LogRecord, string>();
let lastKey = 0;

/** Has rows recognised when older ones go. */
function keyOf(record: LogRecord): string {
  const key = keys.get(record) ?? String(++lastKey);
  keys.set(record, key);
  return key;
}
