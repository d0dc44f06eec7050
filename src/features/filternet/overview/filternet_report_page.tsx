import ErrorIcon from "@mui/icons-material/ErrorOutlineRounded";
import FavoriteIcon from "@mui/icons-material/FavoriteBorderRounded";
import OpenInNewIcon from "@mui/icons-material/OpenInNewRounded";
import RefreshIcon from "@mui/icons-material/RefreshRounded";
import SaveIcon from "@mui/icons-material/SaveAltRounded";
import TroubleshootIcon from "@mui/icons-material/TroubleshootRounded";
import VpnLockIcon from "@mui/icons-material/VpnLockRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import Card from "@mui/material/Card";
import LinearProgress from "@mui/material/LinearProgress";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { webAddresses } from "../../../core/model/web_addresses.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { uriUtilsProvider } from "../../../core/utils/device/uri_utils.ts";
import { RunButton } from "../../../core/widget/inputs/run_button.tsx";
import { Section } from "../../../core/widget/lists/section.tsx";
import { SettingRow } from "../../../core/widget/lists/setting_row.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import { Notice } from "../../../core/widget/text/notice.tsx";
import { isDisconnectedProvider } from "../../connection/notifier/is_disconnected.ts";
import { saveFileAs } from "../../log/notifier/save_file_as.ts";
import { reportErrorText } from "../../network_check/widget/report_error_text.ts";
import { type FilternetReportState, filternetReportNotifierProvider } from "../notifier/filternet_report_notifier.ts";

/** Writes a report on how the user's internet is filtered, to keep or to complain with. */
export default function FilternetReportPage() {
  const t = useTranslations().pages.filternet;
  const isDisconnected = useWatch(isDisconnectedProvider);
  const state = useWatch(filternetReportNotifierProvider);
  const report = useWatch(filternetReportNotifierProvider.notifier);
  const uris = useWatch(uriUtilsProvider);
  const isIdle = state.kind === "idle";
  const isRunning = state.kind === "running";
  return (
    <PageScaffold title={t.title}>
      <Box sx={{ display: "grid", gap: 1.5 }}>
        <Typography variant="bodyMedium" color="textSecondary">
          {t.intro}
        </Typography>
        <Typography variant="bodyMedium" color="textSecondary">
          {t.checks}
        </Typography>
        <Typography variant="bodySmall" color="textSecondary">
          {t.privacy}
        </Typography>
        {!isDisconnected && <Notice icon={<VpnLockIcon />}>{t.disconnectFirst}</Notice>}
        <Box sx={buttons}>
          <RunButton
            icon={isIdle ? <TroubleshootIcon /> : <RefreshIcon />}
            isRunning={isRunning}
            disabled={!isDisconnected}
            onClick={() => report.start()}
          >
            {isIdle ? t.start : t.again}
          </RunButton>
          {isRunning && (
            <Button variant="outlined" onClick={() => report.stop()}>
              {t.stop}
            </Button>
          )}
        </Box>
        <Outcome state={state} />
      </Box>
      <Section>
        <SettingRow
          kind="action"
          icon={<FavoriteIcon />}
          title={t.credit}
          subtitle={t.creditSubtitle}
          picture={<OpenInNewIcon data-directed color="action" />}
          onClick={() => uris.tryLaunch(webAddresses.filternetTool)}
        />
      </Section>
    </PageScaffold>
  );
}

const buttons = { display: "flex", flexWrap: "wrap", gap: 1 };

function Outcome({ state }: { state: FilternetReportState }) {
  const t = useTranslations();
  const { running, stages, done, open, save, failed } = t.pages.filternet;
  const app = useContainer();
  const uris = useWatch(uriUtilsProvider);
  switch (state.kind) {
    case "idle":
      return null;
    case "running": {
      const { percent, stage } = state;
      return (
        <Box sx={{ display: "grid", gap: 1 }}>
          <LinearProgress
            variant={percent < 1 ? "indeterminate" : "determinate"}
            value={percent}
            aria-label={t.pages.filternet.title}
          />
          <Typography variant="bodyMedium">{running({ percent })}</Typography>
          <Typography variant="bodySmall" color="textSecondary">
            {Object.hasOwn(stages, stage) && stages[stage as keyof typeof stages]}
          </Typography>
        </Box>
      );
    }
    case "done":
      return (
        <Card sx={{ display: "grid", gap: 1.5, p: 2 }}>
          <Typography variant="titleMedium" role="status">
            {done}
          </Typography>
          <Box sx={buttons}>
            <Button
              variant="tonal"
              startIcon={<OpenInNewIcon data-directed />}
              onClick={() => uris.tryShareFile(state.file)}
            >
              {open}
            </Button>
            <Button variant="outlined" startIcon={<SaveIcon />} onClick={() => saveFileAs(app, state.file)}>
              {save}
            </Button>
          </Box>
        </Card>
      );
    case "failed":
      return <Notice icon={<ErrorIcon />}>{failed({ error: reportErrorText(state.error, t) })}</Notice>;
  }
}
