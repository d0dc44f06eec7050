import { keyframes } from "@emotion/react";
import Box from "@mui/material/Box";
import { useWatch } from "../../../../core/state/react.tsx";
import { color } from "../../../../core/theme/css_colors.ts";
import { overshoot } from "../../../../core/theme/motion.ts";
import { AnimatedSwitch } from "../../../../core/widget/motion/animated_switch.tsx";
import { ShimmerSkeleton } from "../../../../core/widget/motion/skeleton.tsx";
import type { OutboundInfo } from "../../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { proxyFlagNotifierProvider } from "../../data/proxy_list_preferences.ts";
import { OutboundInfoFlag } from "../../model/outbound_flag.ts";
import { OutboundInfoCard } from "../../model/outbound_info_card.ts";
import { ProxyCountryFlag } from "../proxy_country_flag.tsx";

interface Props {
  /** None while it is not connected. */
  outbound: OutboundInfo | undefined;
  size: number;
  /** Nothing is on its way. */
  isDimmed: boolean;
}

/** The place of an outbound's flag, which springs in when the exit address is known. */
export function FlagSlot({ outbound, size, isDimmed }: Props) {
  const flag = useWatch(proxyFlagNotifierProvider);
  const isKnown = outbound && OutboundInfoCard.hasIp(outbound);
  return (
    <Box sx={{ display: "grid", placeItems: "center", width: size, height: size }}>
      <AnimatedSwitch id={isKnown ? "flag" : isDimmed ? "dimmed" : "awaited"}>
        {isKnown ? (
          <Box sx={{ position: "relative", animation: `${spring} 500ms ${overshoot}` }}>
            <Box sx={ring} />
            <ProxyCountryFlag countries={OutboundInfoFlag.flagCountries(outbound, flag)} size={size} />
          </Box>
        ) : isDimmed ? (
          <Box sx={{ width: size - 8, height: size - 8, borderRadius: 2, bgcolor: "surfaceContainerHighest" }} />
        ) : (
          <ShimmerSkeleton width={size - 8} height={size - 8} />
        )}
      </AnimatedSwitch>
    </Box>
  );
}

const spring = keyframes({ from: { opacity: 0, transform: "scale(0.4)" } });
const spread = keyframes({ from: { opacity: 1 }, to: { opacity: 0, transform: "scale(1.7)" } });
const ring = {
  position: "absolute",
  inset: 4,
  borderRadius: 2,
  boxShadow: `inset 0 0 0 2px ${color.connected}`,
  opacity: 0,
  animation: `${spread} 700ms ease-out`,
};
