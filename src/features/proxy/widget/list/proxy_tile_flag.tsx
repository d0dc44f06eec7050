import SyncIcon from "@mui/icons-material/SyncRounded";
import Box from "@mui/material/Box";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { useWatch } from "../../../../core/state/react.tsx";
import { disc } from "../../../../core/theme/disc.ts";
import { AmbientLoop, inLoop } from "../../../../core/widget/motion/ambient_loop.tsx";
import { AnimatedSwitch } from "../../../../core/widget/motion/animated_switch.tsx";
import { ShimmerSkeleton } from "../../../../core/widget/motion/skeleton.tsx";
import type { OutboundInfo } from "../../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { proxyFlagNotifierProvider, proxyPingStyleNotifierProvider } from "../../data/proxy_list_preferences.ts";
import { OutboundInfoFlag } from "../../model/outbound_flag.ts";
import { OutboundInfoCard } from "../../model/outbound_info_card.ts";
import { turnBack } from "../outbound_state_icon.tsx";
import { ProxyCountryFlag } from "../proxy_country_flag.tsx";

interface Props {
  proxy: OutboundInfo;
  isDimmed: boolean;
  /** No shimmer promises a flag. */
  isStill: boolean;
}

/** The states in which a flag may still come. */
const pending = ["untested", "connecting", "registering", "searching", "reconnecting"];

/** The flag in a proxy's row, faded while it is only known from before. */
export function ProxyTileFlag({ proxy, isDimmed, isStill }: Props) {
  const countries = OutboundInfoFlag.flagCountries(proxy, useWatch(proxyFlagNotifierProvider));
  const pingStyle = useWatch(proxyPingStyleNotifierProvider);
  const state = OutboundInfoCard.rowState(proxy);
  const hasWarning = state === "reconnecting" && pingStyle === "number"; // else it stands in place of the signal
  const look = countries.primary?.countryCode ? "flag" : pending.includes(state) && !isStill ? "awaited" : "empty";
  return (
    <AnimatedSwitch id={look}>
      <Box sx={{ position: "relative", display: "grid", placeItems: "center", width: 40, height: 40 }}>
        {look === "flag" && (
          <Box sx={{ opacity: OutboundInfoCard.hasIp(proxy) && !isDimmed && !hasWarning ? 1 : 0.5 }}>
            <ProxyCountryFlag countries={countries} size={40} />
          </Box>
        )}
        {look === "empty" && (
          <Box sx={{ width: 32, height: 32, borderRadius: 2, bgcolor: "surfaceContainerHighest" }} />
        )}
        {look === "awaited" && <ShimmerSkeleton width={32} height={32} />}
        {hasWarning && <ReconnectingBadge />}
      </Box>
    </AnimatedSwitch>
  );
}

function ReconnectingBadge() {
  const { reconnecting } = useTranslations().pages.proxies.status;
  return (
    <Box role="img" aria-label={reconnecting} sx={badge}>
      <AmbientLoop period={1000} still={<SyncIcon />} moving={<SyncIcon sx={inLoop(turnBack)} />} />
    </Box>
  );
}

const badge = {
  ...disc(16, 12),
  position: "absolute",
  right: -2,
  bottom: -2,
  bgcolor: "warning.main",
  color: "warning.contrastText",
  boxShadow: "0 0 0 2px var(--surface)",
};
