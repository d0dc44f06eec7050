import ErrorIcon from "@mui/icons-material/ErrorOutlineRounded";
import NetworkCheckIcon from "@mui/icons-material/NetworkCheckRounded";
import RefreshIcon from "@mui/icons-material/RefreshRounded";
import VpnLockIcon from "@mui/icons-material/VpnLockRounded";
import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import { useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { RunButton } from "../../../core/widget/inputs/run_button.tsx";
import { Section } from "../../../core/widget/lists/section.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import { Notice } from "../../../core/widget/text/notice.tsx";
import { isDisconnectedProvider } from "../../connection/notifier/is_disconnected.ts";
import { networkCheckIf, networkCheckProvider } from "../notifier/network_check_provider.ts";
import { CheckTile } from "../widget/check_tile.tsx";
import { reportErrorText } from "../widget/report_error_text.ts";
import { SuggestionCard } from "../widget/suggestion_card.tsx";

/** Tells which kind of proxy can get out of the network, for which the tunnel must be down. */
export default function NetworkCheckPage() {
  const t = useTranslations();
  const { title, intro, disconnectFirst, start, again, failed } = t.pages.networkCheck;
  const app = useContainer();
  const isDisconnected = useWatch(isDisconnectedProvider);
  const [isStarted, setStarted] = useState(false);
  const check = useWatch(networkCheckIf(isStarted && isDisconnected));
  const hasFailed = check?.kind === "error" && !check.busy;
  const report = hasFailed ? undefined : check?.value;
  const isRunning = !!check && !hasFailed && (check.busy || !report?.done);
  return (
    <PageScaffold title={title}>
      <Box sx={{ display: "grid", gap: 1.5 }}>
        <Typography variant="bodyMedium" color="textSecondary">
          {intro}
        </Typography>
        {!isDisconnected && <Notice icon={<VpnLockIcon />}>{disconnectFirst}</Notice>}
        <Box>
          <RunButton
            icon={isStarted ? <RefreshIcon /> : <NetworkCheckIcon />}
            isRunning={isRunning}
            disabled={!isDisconnected}
            onClick={() => (isStarted ? app.invalidate(networkCheckProvider) : setStarted(true))}
          >
            {isStarted ? again : start}
          </RunButton>
        </Box>
        {hasFailed && <Notice icon={<ErrorIcon />}>{failed({ error: reportErrorText(check.error, t) })}</Notice>}
        {report?.done && <SuggestionCard suggestion={report.suggestion} />}
      </Box>
      {report && (
        <Section>
          {report.results.map((result) => (
            <CheckTile key={result.id} result={result} />
          ))}
        </Section>
      )}
    </PageScaffold>
  );
}
