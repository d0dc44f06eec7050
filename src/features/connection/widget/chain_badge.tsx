import { keyframes } from "@emotion/react";
import CircleIcon from "@mui/icons-material/Circle";
import BadShieldIcon from "@mui/icons-material/GppBadRounded";
import GoodShieldIcon from "@mui/icons-material/GppGoodRounded";
import EmptyShieldIcon from "@mui/icons-material/ShieldOutlined";
import ShieldIcon from "@mui/icons-material/ShieldRounded";
import Box from "@mui/material/Box";
import ButtonBase from "@mui/material/ButtonBase";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { bottomSheetsNotifierProvider } from "../../../core/router/bottom_sheets/bottom_sheets_notifier.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { color, tint } from "../../../core/theme/css_colors.ts";
import { AmbientLoop, inLoop } from "../../../core/widget/motion/ambient_loop.tsx";
import { AnimatedSwitch } from "../../../core/widget/motion/animated_switch.tsx";
import type { ChainMode } from "../../../singbox/model/chain_mode.ts";
import type { ChainType } from "../../../singbox/model/chain_type.ts";
import { hopColors } from "../../chain/widget/hop_colors.ts";
import { PassingDoor } from "../../chain/widget/passing_door.tsx";
import type { StepStatus } from "../../proxy/model/active_proxy_card_data.ts";
import { activeProxyCardProvider } from "../../proxy/notifier/active_proxy_card.ts";
import { hopLine } from "../model/connection_look.ts";
import { connectionHealthProvider } from "../notifier/connection_health.ts";

interface Hop {
  type: ChainType;
  mode: ChainMode;
  step: StepStatus;
}

/** The hop that the tunnel is chained through and how it is doing, on the rim of the connect button. */
export default function ChainBadge() {
  const t = useTranslations();
  const sheets = useWatch(bottomSheetsNotifierProvider);
  const hop = useWatch(activeProxyCardProvider, (card): Hop | undefined =>
    card?.hopStep && card.chainStatus !== "off"
      ? { type: card.chainStatus, mode: card.chainMode, step: card.hopStep }
      : undefined,
  );
  const line = useWatch(connectionHealthProvider, (health) => health && hopLine(health, t));
  if (!hop || !line) return null;
  return (
    <ButtonBase aria-label={line} title={line} onClick={() => sheets.showConnectionHealth()} sx={badge} style={onRim}>
      <AnimatedSwitch id={glyphOf(hop)} enter={grow} leave={shrink}>
        <MovingFace {...hop} />
      </AnimatedSwitch>
    </ButtonBase>
  );
}

function glyphOf({ type, step }: Hop) {
  if (type === "unblocker") return step === "waiting" || step === "failed" ? "shutDoor" : "openDoor";
  return step === "connected" ? "goodShield" : step === "failed" ? "badShield" : "emptyShield";
}

function colorsOf({ type, mode, step }: Hop): readonly [string, string] {
  if (step === "connecting") return [color.outline, color.outlineVariant];
  return step === "failed" ? ["#ff6b6b", color.error] : hopColors(type, mode);
}

function MovingFace(hop: Hop) {
  const { type, step } = hop;
  const Seal = type === "unblocker" ? CircleIcon : ShieldIcon;
  const [first, second] = colorsOf(hop);
  const glyph = glyphs[glyphOf(hop)];
  const glow = `drop-shadow(0 0 7px ${tint(first, step === "waiting" ? 20 : 55)})`;
  const face = (
    <Box sx={[layers, step === "failed" && { animation: `${shake} 500ms` }]}>
      <Seal sx={seal} style={{ filter: `${glow} drop-shadow(0 2px 2px rgb(0 0 0 / 0.25))` }} />
      {/* A gradient for any glyph: its second colour fades in over its first. */}
      <Box style={{ color: first }}>{glyph}</Box>
      <Box style={{ color: second, WebkitMask: "linear-gradient(135deg, transparent 15%, #000 85%)" }}>{glyph}</Box>
      {step === "connected" && <AmbientLoop period={3700} still={null} moving={<Seal sx={shimmer} />} />}
    </Box>
  );
  // The door moves by itself.
  const isBreathing = type === "extraSecurity" && (step === "connecting" || step === "slow");
  return isBreathing ? (
    <AmbientLoop period={1800} still={face} moving={<Box sx={inLoop(breathe)}>{face}</Box>} />
  ) : (
    face
  );
}

/** The badge grows with the button, whose diameter has 148 of these. */
const units = (count: number) => `calc(var(--size) * ${count / 148})`;

const shield = { display: "block", fontSize: units(40) };
const glyphs = {
  goodShield: <GoodShieldIcon sx={shield} />,
  badShield: <BadShieldIcon sx={shield} />,
  emptyShield: <EmptyShieldIcon sx={shield} />,
  openDoor: <PassingDoor size={units(30)} isMoving />,
  shutDoor: <PassingDoor size={units(30)} isMoving={false} isShut />,
};

const grow = keyframes({ from: { scale: "0", opacity: 0 } });
const shrink = keyframes({ to: { scale: "0", opacity: 0 } });
const shake = keyframes({ "12%, 62%": { rotate: "-10deg" }, "37%, 87%": { rotate: "10deg" } });
const breathe = keyframes({
  "from, to": { scale: "0.92", animationTimingFunction: "ease-in-out" },
  "50%": { scale: "1.04", animationTimingFunction: "ease-in-out" },
});
const pass = keyframes({
  [`from, ${(100 * 2.5) / 3.7}%`]: { WebkitMaskPosition: "100% 0" },
  to: { WebkitMaskPosition: "0 0" },
});

const corner = units(74 * (1 - Math.SQRT1_2) - 28);
const onRim = { left: corner, top: corner };
const badge = {
  position: "absolute",
  width: units(56),
  height: units(56),
  borderRadius: "50%",
  willChange: "transform",
  "&::after": { content: '""', position: "absolute", inset: -2 }, // 48 for the finger, also on the smallest button
};
const layers = {
  display: "grid",
  placeItems: "center",
  "& > *": { gridArea: "1 / 1", position: "relative" },
};
const seal = { fontSize: units(50), color: "#f7f7f9" };
const shimmer = {
  ...seal,
  gridArea: "1 / 1",
  color: "#fff",
  opacity: 0.7,
  WebkitMask: "linear-gradient(110deg, transparent 40%, #000, transparent 60%) 0 0 / 300% no-repeat",
  ...inLoop(pass),
};
