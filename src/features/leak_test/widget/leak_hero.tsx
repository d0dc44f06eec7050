import PowerIcon from "@mui/icons-material/PowerSettingsNewRounded";
import RefreshIcon from "@mui/icons-material/RefreshRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import type { Translations } from "../../../core/localization/translations.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { tint } from "../../../core/theme/css_colors.ts";
import { AnimatedText } from "../../../core/widget/motion/animated_text.tsx";
import { connectionNotifierProvider } from "../../connection/notifier/connection_notifier.ts";
import { LeakTestState } from "../model/leak_test_state.ts";
import type { LeakVerdict } from "../model/leak_verdict.ts";
import { RoutingRisk } from "../model/routing_risk.ts";
import { type TorrentLeakState, withTorrent } from "../model/torrent_leak_state.ts";
import { leakColor } from "./leak_color.ts";
import { LeakShield } from "./leak_shield.tsx";

export type TestPhase = "disconnected" | "busy" | "connected";

interface Props {
  phase: TestPhase;
  state: LeakTestState;
  torrent: TorrentLeakState;
  onRunAgain: () => void;
}

/** What came out of the test, in one glance. */
export function LeakHero({ phase, state, torrent, onRunAgain }: Props) {
  const t = useTranslations();
  const connection = useWatch(connectionNotifierProvider.notifier);
  const verdict =
    phase === "connected"
      ? withTorrent(LeakTestState.verdict(state), torrent)
      : phase === "busy"
        ? "pending"
        : "unknown";
  const [title, message] = heroTexts(phase, state, torrent, t);
  const tone = leakColor[verdict];
  return (
    <Box
      component="section"
      sx={{
        display: "grid",
        justifyItems: "center",
        p: 2.5,
        pt: 3,
        textAlign: "center",
        borderRadius: 7,
        border: `1px solid ${tint(tone, 25)}`,
        background: `linear-gradient(${tint(tone, 14)}, ${tint(tone, 3)})`,
      }}
    >
      <LeakShield verdict={verdict} />
      <Box role="status" sx={{ pt: 1.5, display: "grid", gap: 0.75, mb: 2 }}>
        <AnimatedText variant="headlineSmall" component="h2">
          {title}
        </AnimatedText>
        <AnimatedText variant="bodyMedium" color="textSecondary">
          {message}
        </AnimatedText>
      </Box>
      {phase === "disconnected" && (
        <Button
          data-first-focus
          variant="contained"
          startIcon={<PowerIcon />}
          onClick={() => connection.toggleConnection()}
        >
          {t.connection.connect}
        </Button>
      )}
      {phase === "connected" && (
        // The same button all the time, so that a remote control doesn't lose its place.
        <Button
          data-first-focus
          variant={state.running ? "text" : "tonal"}
          startIcon={!state.running && <RefreshIcon />}
          aria-label={t.pages.leakTest.again}
          aria-disabled={state.running}
          onClick={() => !state.running && onRunAgain()}
        >
          {state.running ? <Progress done={LeakTestState.done(state)} tone={tone} /> : t.pages.leakTest.again}
        </Button>
      )}
    </Box>
  );
}

/** Title and message. */
function heroTexts(
  phase: TestPhase,
  state: LeakTestState,
  torrent: TorrentLeakState,
  { pages }: Translations,
): readonly [string, string] {
  const t = pages.leakTest.hero;
  if (phase === "busy") return [t.waiting, t.disconnectedMsg];
  if (phase === "disconnected") return [t.disconnected, t.disconnectedMsg];
  if (state.portFailed) return [t.noTestPort, t.noTestPortMsg];
  const texts: Readonly<Record<LeakVerdict, readonly [string, string]>> = {
    pending: [t.running, t.progress({ done: LeakTestState.done(state), total: 4 })],
    safe: [t.safe, t.safeMsg],
    unsure: [t.unsure, t.unsureMsg],
    leak: [t.leak, t.leakMsg],
    unknown: [t.unknown, t.unknownMsg],
  };
  const verdict = withTorrent(LeakTestState.verdict(state), torrent);
  const measured = withTorrent(LeakTestState.measured(state), torrent);
  const { routing } = state.report ?? {};
  if (verdict !== "unsure" || measured === "unsure" || !routing || !RoutingRisk.any(routing)) return texts[verdict];
  return measured === "unknown" ? texts.unknown : [t.routing, t.routingMsg];
}

function Progress({ done, tone }: { done: number; tone: string }) {
  return (
    <Box aria-hidden sx={{ display: "grid", gridTemplateColumns: "repeat(4, 1fr)", gap: 0.75, width: 180, height: 24 }}>
      {[0, 1, 2, 3].map((i) => (
        <Box
          key={i}
          sx={{
            alignSelf: "center",
            height: 6,
            borderRadius: 3,
            bgcolor: i < done ? tone : tint(tone, 18),
            transition: "background-color 350ms",
          }}
        />
      ))}
    </Box>
  );
}
