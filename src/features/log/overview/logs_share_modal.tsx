/*
 * Lists the ways to take logs out: the recent records, the log files given to it, and a full
 * report. A tap closes this sheet and then starts the chosen way, without waiting for it to
 * finish. The sheet handles no log content itself and only passes on a file's path.
 */
import ArchiveIcon from "@mui/icons-material/ArchiveOutlined";
import DescriptionIcon from "@mui/icons-material/DescriptionOutlined";
import HistoryIcon from "@mui/icons-material/HistoryRounded";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { bottomSheetsNotifierProvider } from "../../../core/router/bottom_sheets/bottom_sheets_notifier.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { useContainer } from "../../../core/state/react.tsx";
import { Section } from "../../../core/widget/lists/section.tsx";
import { SettingRow } from "../../../core/widget/lists/setting_row.tsx";
import { type LogFile, sharedSize } from "../data/log_path_resolver.ts";
import { logSharingProvider } from "../notifier/log_sharing.ts";

/**
 * A file's `name` also serves as the key of its texts: `t[name]` is the title and the same name
 * with `Msg` the subtitle. A new kind of log file therefore needs both translations, and names
 * must be unique within the list because they are the rows' keys too.
 */
interface Props {
  files: readonly LogFile[];
  close: () => void;
}

/** The logs that can leave the app. */
export default function LogsShareModal({ files, close }: Props) {
  const t = useTranslations().pages.logs;
  const app = useContainer();
  // A file above `sharedSize` is described as recent logs, because only its end will be shared.
  // One of exactly that size still has its own description.
  return (
    <Section>
      <SettingRow
        kind="link"
        icon={<HistoryIcon />}
        title={t.recentLogs}
        subtitle={t.recentLogsMsg}
        onClick={() => {
          // Closing comes first so that this sheet makes way for the next one.
          close();
          void app.read(bottomSheetsNotifierProvider).showLogsRecent();
        }}
      />
      {files.map(({ name, path, size }) => (
        <SettingRow
          key={name}
          kind="link"
          icon={<DescriptionIcon />}
          title={t[name]}
          subtitle={size > sharedSize ? t.recentLogs : t[`${name}Msg`]}
          onClick={() => {
            // The path of the original is enough, since sharing makes its own shortened and masked
            // copy.
            close();
            void app.read(logSharingProvider).shareFile(path);
          }}
        />
      ))}
      <SettingRow
        kind="link"
        icon={<ArchiveIcon />}
        title={t.diagnostics}
        subtitle={t.diagnosticsMsg}
        onClick={() => {
          close();
          void app.read(dialogNotifierProvider).showReportProblem();
        }}
      />
    </Section>
  );
}
