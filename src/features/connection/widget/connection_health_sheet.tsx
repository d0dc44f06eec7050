import BoltIcon from "@mui/icons-material/BoltRounded";
import SplitIcon from "@mui/icons-material/CallSplitRounded";
import CheckIcon from "@mui/icons-material/CheckRounded";
import LayersIcon from "@mui/icons-material/LayersRounded";
import PauseIcon from "@mui/icons-material/PauseRounded";
import ExclamationIcon from "@mui/icons-material/PriorityHighRounded";
import RefreshIcon from "@mui/icons-material/RefreshRounded";
import HandIcon from "@mui/icons-material/TouchAppRounded";
import WaterDropIcon from "@mui/icons-material/WaterDropOutlined";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import CircularProgress from "@mui/material/CircularProgress";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useRouter } from "../../../core/router/go_router_notifer.ts";
import type { Close } from "../../../core/router/overlays.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { tint } from "../../../core/theme/css_colors.ts";
import { disc } from "../../../core/theme/disc.ts";
import { useMutation } from "../../../core/utils/async/use_mutation.ts";
import { AnimatedSwitch } from "../../../core/widget/motion/animated_switch.tsx";
import type { OutboundInfo } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { ChainType } from "../../../singbox/model/chain_type.ts";
import { DefaultProxy } from "../../../singbox/model/default_proxy.ts";
import { groupDisplayName } from "../../../singbox/model/outbound_tags.ts";
import { chainModeOptions, turnOnChain } from "../../chain/notifier/turn_on_chain.ts";
import { ChainTypeIcon } from "../../chain/widget/chain_type_icon.tsx";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { extraSecurityOf } from "../../profile/data/profile_override.ts";
import type { ActiveProxyCardData } from "../../proxy/model/active_proxy_card_data.ts";
import { OutboundInfoCard } from "../../proxy/model/outbound_info_card.ts";
import { activeProxyCardProvider } from "../../proxy/notifier/active_proxy_card.ts";
import { activeProxyNotifierProvider } from "../../proxy/notifier/active_proxy_notifier.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { runningChainModeProvider } from "../data/running_options.ts";
import type { ConnectionHealth, HealthState } from "../model/connection_health.ts";
import { hopText } from "../model/connection_look.ts";
import { healthSummary } from "../model/health_summary.ts";
import { connectionHealthProvider } from "../notifier/connection_health.ts";
import { connectionNotifierProvider } from "../notifier/connection_notifier.ts";
import { healthColor } from "./health_color.ts";
import { HealthStep } from "./health_step.tsx";

interface StepProps {
  health: ConnectionHealth;
  card: ActiveProxyCardData | null;
}

/** Whether the traffic gets through, and if not, at which step of its way it fails and what can be done. */
export default function ConnectionHealthSheet({ close }: { close: Close<void> }) {
  const t = useTranslations();
  const router = useRouter();
  const status = useWatch(connectionNotifierProvider, ({ value }) => value);
  const health = useWatch(connectionHealthProvider);
  const card = useWatch(activeProxyCardProvider);
  const proxy = useWatch(activeProxyNotifierProvider.notifier);
  if (!health) {
    return (
      <Typography variant="titleMedium" align="center" sx={{ py: 3 }}>
        {status?.present(t)}
      </Typography>
    );
  }
  const leave = (page: "leakTest" | "chainOptions") => {
    close();
    router.go(page);
  };
  const summary = healthSummary(health, t);
  const hop = <HopStep health={health} card={card} onChange={() => leave("chainOptions")} />;
  const isFastestShown = health.fastest && (!health.pickedByHand || card?.canSwitchToLowest);
  return (
    <>
      <Summary {...summary} />
      <Box component="ol" sx={{ m: 0, p: 0, pt: 2 }}>
        {health.chain === "unblocker" && hop}
        {isFastestShown && <FastestStep health={health} />}
        {health.pickedByHand && <PickedStep health={health} card={card} />}
        {health.chain !== "unblocker" && hop}
      </Box>
      <Box sx={{ display: "flex", flexWrap: "wrap", justifyContent: "end" }}>
        {summary.state === "ok" && (
          <Button startIcon={<WaterDropIcon />} onClick={() => leave("leakTest")} sx={{ mr: "auto" }}>
            {t.pages.leakTest.entry}
          </Button>
        )}
        <Button startIcon={<RefreshIcon />} onClick={() => proxy.urlTest()}>
          {t.connection.health.retry}
        </Button>
      </Box>
    </>
  );
}

function Summary({ state, text }: { state: HealthState; text: string }) {
  const { title } = useTranslations().connection.health;
  return (
    <Box sx={{ display: "flex", alignItems: "center", gap: 2, px: 1 }}>
      <Box sx={symbol} style={{ color: healthColor[state] }}>
        <AnimatedSwitch id={state}>{glyphs[state]}</AnimatedSwitch>
      </Box>
      <Box sx={{ minWidth: 0, overflowWrap: "anywhere" }}>
        <Typography variant="labelLarge" component="h2" color="textSecondary">
          {title}
        </Typography>
        <Box role="status">
          <AnimatedSwitch id={text} align="center start">
            <Typography variant="titleLarge">{text}</Typography>
          </AnimatedSwitch>
        </Box>
      </Box>
    </Box>
  );
}

const glyphs: Readonly<Record<HealthState, ReactNode>> = {
  ok: <CheckIcon />,
  pending: <CircularProgress size={20} color="inherit" />,
  failed: <ExclamationIcon />,
  blocked: <PauseIcon />,
};

const symbol = {
  ...disc(48),
  backgroundColor: tint("currentcolor", 16),
  "& svg": { display: "block" },
};

function HopStep({ health, card, onChange }: StepProps & { onChange: () => void }) {
  const t = useTranslations();
  const app = useContainer();
  const { chain } = health;
  const type = chain ?? "extraSecurity";
  const state = chain ? health.hopState : "blocked";
  const mode = useWatch(chain ? runningChainModeProvider : chainModeOptions[type]);
  const detail = card?.hopStep === "slow" ? t.connection.slow : hopText(health, t);
  // No setting turns a profile's hop off; the user can only put a hop of their own in its place.
  const isUnset = useWatch(ConfigOptions.chainStatus) === "off";
  const isAsked = useWatch(activeProfileProvider, ({ value }) => !!value && extraSecurityOf(value) !== null);
  const isFromProfile = !!chain && isUnset && isAsked;
  const { start } = useMutation(); // who taps twice is asked once for the terms
  const setChain = (isOn: boolean) =>
    start(() => (isOn ? turnOnChain(app, type) : app.read(ConfigOptions.chainStatus.notifier).update("off")));
  return (
    <HealthStep
      state={state}
      icon={<ChainTypeIcon type={type} mode={mode} isOn={state === "ok" || state === "pending"} />}
      title={ChainType.present(type, t)}
      detail={chain ? detail : t.pages.settings.chain.quick.off}
      toggle={isFromProfile ? undefined : { isOn: !!chain, onChange: setChain }}
      action={
        state === "failed" && (
          <Button variant="outlined" onClick={onChange}>
            {t.connection.health.change}
          </Button>
        )
      }
    />
  );
}

function FastestStep({ health: { fastest, fastestState } }: Pick<StepProps, "health">) {
  const texts = useTranslations().connection.health;
  return (
    <HealthStep
      state={fastestState}
      icon={<BoltIcon />}
      title={texts.fastest}
      detail={
        fastestState === "ok" ? (
          <ServerDetail outbound={fastest} />
        ) : fastestState === "failed" ? (
          texts.notResponding
        ) : (
          texts.testing
        )
      }
    />
  );
}

/** What the user has picked: one proxy, or a group that picks for itself. */
function PickedStep({ health, card }: StepProps) {
  const t = useTranslations();
  const app = useContainer();
  const { yourServer, useFastest } = t.connection.health;
  const name = card?.name;
  const switchToLowest = () => app.read(activeProxyNotifierProvider.notifier).switchToLowest(health.groupTag ?? "");
  return (
    <HealthStep
      state={health.pick}
      icon={!name ? <HandIcon /> : name === "balance" ? <SplitIcon /> : <LayersIcon />}
      title={name ? groupDisplayName(name, t) : yourServer}
      detail={<PickedDetail health={health} group={name} />}
      action={
        card?.canSwitchToLowest && (
          <Button variant="tonal" startIcon={<BoltIcon />} onClick={switchToLowest}>
            {useFastest}
          </Button>
        )
      }
    />
  );
}

function PickedDetail({ health: { pick, picked }, group }: { health: ConnectionHealth; group: string | undefined }) {
  const t = useTranslations();
  const { testing, notResponding } = t.connection.health;
  const goal = useWatch(ConfigOptions.defaultProxy);
  if (pick === "failed")
    return group || !picked ? notResponding : <ServerDetail outbound={picked} trouble={notResponding} />;
  if (pick !== "ok") return testing;
  return group === "balance" ? (
    DefaultProxy.present(DefaultProxy.balanceGroupMode(goal), t)
  ) : (
    <ServerDetail outbound={picked} />
  );
}

function ServerDetail({ outbound, trouble }: { outbound: OutboundInfo | undefined; trouble?: string }) {
  if (!outbound) return null;
  return (
    <>
      <bdi>{OutboundInfoCard.name(outbound)}</bdi>
      {"  ·  "}
      <bdi>{trouble ?? `${outbound.urlTestDelay} ms`}</bdi>
    </>
  );
}
