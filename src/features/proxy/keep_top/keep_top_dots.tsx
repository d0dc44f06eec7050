/*
 * Draws up to 16 dots, the first `kept` of them lit, and a "+n" for the proxies that get no dot.
 * Lit dots pop in one after another from the left, and a sheen sweeps across them while `isOpen`
 * holds. The row is hidden from screen readers and keeps its left-to-right order in any language.
 */
import { keyframes } from "@emotion/react";
import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import { color, tint } from "../../../core/theme/css_colors.ts";
import { AmbientLoop, inLoop } from "../../../core/widget/motion/ambient_loop.tsx";

interface Props {
  kept: number;
  total: number;
  /** While it depends on the core's test which ones will be kept. */
  isOpen: boolean;
}

const most = 16;

/** Pictures how many proxies stay awake. The dots light up when it is first drawn. */
export function KeepTopDots({ kept, total, isOpen }: Props) {
  // With a total of 40 there are 16 dots and "+24". `kept` is not scaled to the dots, so 20 kept
  // of 40 light all 16.
  const count = Math.min(total, most);
  // The delay spreads the start over 660 ms: with 16 dots, index 0 starts at once and index 8
  // after 330 ms.
  const dots = Array.from({ length: count }, (_, index) => (
    <Box
      // biome-ignore lint/suspicious/noArrayIndexKey: a dot is its place
      key={index}
      sx={{
        width: 10,
        minWidth: 0,
        aspectRatio: "1",
        borderRadius: "50%",
        ...(index < kept ? { ...lit, animationDelay: `${(index / count) * 660}ms` } : unlit),
      }}
    />
  ));
  return (
    <Box
      dir="ltr"
      aria-hidden
      sx={{ display: "flex", alignItems: "center", gap: "5px", flex: "1 1 150px", minWidth: 0 }}
    >
      <Box sx={{ position: "relative", overflow: "hidden", display: "flex", gap: "5px", minWidth: 0, p: "2px" }}>
        {dots}
        {isOpen && <AmbientLoop period={1400} still={null} moving={<Box sx={{ ...shine, ...inLoop(pass) }} />} />}
      </Box>
      {total > most && (
        <Typography
          variant="labelMedium"
          color="textSecondary"
          noWrap
          sx={{ flex: "none", fontVariantNumeric: "tabular-nums" }}
        >
          +{total - most}
        </Typography>
      )}
    </Box>
  );
}

const unlit = { bgcolor: "outlineVariant", transform: "scale(0.8)" };
/**
 * The keyframes name only a start, so a dot ends in its own style. `both` holds the grey start
 * during the delay.
 */
const lit = {
  bgcolor: "primary.main",
  animation: `${keyframes({ from: { backgroundColor: color.outlineVariant, transform: "scale(0.6)" } })} 440ms cubic-bezier(0.34, 1.56, 0.64, 1) both`,
};

const shine = {
  position: "absolute",
  inset: 0,
  background: `linear-gradient(110deg, transparent 30%, ${tint("var(--surface)", 80)} 50%, transparent 70%)`,
};
const pass = keyframes({ from: { transform: "translateX(-100%)" }, to: { transform: "translateX(100%)" } });
