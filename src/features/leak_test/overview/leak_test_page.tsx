import { keyframes } from "@emotion/react";
import LockIcon from "@mui/icons-material/LockOutlined";
import NetworkCheckIcon from "@mui/icons-material/NetworkCheckRounded";
import RefreshIcon from "@mui/icons-material/RefreshRounded";
import Box from "@mui/material/Box";
import IconButton from "@mui/material/IconButton";
import Typography from "@mui/material/Typography";
import { useEffect } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { serviceDomains } from "../../../core/model/leak_test_services.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { useRouter } from "../../../core/router/go_router_notifer.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { Section } from "../../../core/widget/lists/section.tsx";
import { SettingRow } from "../../../core/widget/lists/setting_row.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import { connectionNotifierProvider } from "../../connection/notifier/connection_notifier.ts";
import { serviceCheckProvider } from "../../proxy/service_check/service_check_provider.ts";
import type { LeakTestReport } from "../model/leak_test_report.ts";
import { LeakTestState } from "../model/leak_test_state.ts";
import type { LeakVerdict } from "../model/leak_verdict.ts";
import { type TorrentLeakState, withTorrent } from "../model/torrent_leak_state.ts";
import { leakTestNotifierProvider } from "../notifier/leak_test_notifier.ts";
import { torrentLeakNotifierProvider } from "../notifier/torrent_leak_notifier.ts";
import { BrowserCard } from "../widget/browser_card.tsx";
import { DnsCard } from "../widget/dns_card.tsx";
import { IdentityCard } from "../widget/identity_card.tsx";
import { IpVersionsCard } from "../widget/ip_versions_card.tsx";
import { LeakHero, type TestPhase } from "../widget/leak_hero.tsx";
import { MoreCard } from "../widget/more_card.tsx";
import { RoutingCard } from "../widget/routing_card.tsx";
import { ServicesCard } from "../widget/services_card.tsx";
import { TorrentCard } from "../widget/torrent_card.tsx";
import { WebRtcCard } from "../widget/webrtc_card.tsx";

/** Tests by itself while connected, and tells what sites can learn about the user. */
export default function LeakTestPage() {
  const { title, again } = useTranslations().pages.leakTest;
  const app = useContainer();
  const phase = useWatch(connectionNotifierProvider, ({ value }): TestPhase => {
    if (!value || value.name === "disconnected") return "disconnected";
    return value.name === "connected" ? "connected" : "busy";
  });
  const state = useWatch(leakTestNotifierProvider);
  const torrent = useWatch(torrentLeakNotifierProvider);
  const test = useWatch(leakTestNotifierProvider.notifier);
  const isConnected = phase === "connected";
  useEffect(() => {
    if (isConnected) void test.run();
    else test.reset();
  }, [isConnected, test]);
  const runAgain = () => {
    void test.run();
    app.invalidate(serviceCheckProvider(""));
  };
  return (
    <PageScaffold
      title={title}
      actions={
        isConnected && (
          <IconButton edge="end" aria-label={again} disabled={state.running} onClick={runAgain}>
            <RefreshIcon />
          </IconButton>
        )
      }
    >
      <LeakHero phase={phase} state={state} torrent={torrent} onRunAgain={runAgain} />
      {phase === "disconnected" && <NetworkCheckEntry />}
      {isConnected && state.report && (
        <Findings
          report={state.report}
          verdict={withTorrent(LeakTestState.verdict(state), torrent)}
          torrent={torrent}
        />
      )}
    </PageScaffold>
  );
}

function NetworkCheckEntry() {
  const { entry, intro } = useTranslations().pages.networkCheck;
  const router = useRouter();
  return (
    <Section>
      <SettingRow
        kind="link"
        icon={<NetworkCheckIcon />}
        title={entry}
        subtitle={intro}
        onClick={() => router.go("networkCheck")}
      />
    </Section>
  );
}

interface FindingsProps {
  report: LeakTestReport;
  verdict: LeakVerdict;
  torrent: TorrentLeakState;
}

function Findings({ report, verdict, torrent }: FindingsProps) {
  const { privacy } = useTranslations().pages.leakTest;
  const isCalm = useWatch(Preferences.reduceAnimations);
  return (
    <Box sx={{ display: "grid", gap: 1.5, pt: 2, ...(!isCalm && entrance) }}>
      <IdentityCard report={report} verdict={verdict} />
      <IpVersionsCard report={report} />
      <DnsCard report={report} />
      <WebRtcCard report={report} />
      <RoutingCard report={report} />
      <ServicesCard />
      <MoreCard report={report} />
      <BrowserCard />
      <TorrentCard torrent={torrent} />
      <Box sx={{ display: "flex", gap: 1, pt: 1, color: "onSurfaceVariant" }}>
        <LockIcon sx={{ fontSize: 16 }} />
        <Typography variant="bodySmall">{privacy(serviceDomains)}</Typography>
      </Box>
    </Box>
  );
}

const comeUp = keyframes({ from: { opacity: 0, transform: "translateY(8%)" } });
const oneAfterAnother = Object.fromEntries(
  [1, 2, 3, 4, 5, 6, 7].map((i) => [`& > :nth-of-type(${i + 1})`, { animationDelay: `${i * 70}ms` }]),
);
const entrance = {
  "@media (prefers-reduced-motion: no-preference)": {
    "& > *": { animation: `${comeUp} 260ms both` },
    ...oneAfterAnother,
  },
};
