import AsleepIcon from "@mui/icons-material/BedtimeRounded";
import CloseIcon from "@mui/icons-material/CloseRounded";
import WeakSignalIcon from "@mui/icons-material/SignalCellularAlt1BarRounded";
import FairSignalIcon from "@mui/icons-material/SignalCellularAlt2BarRounded";
import FullSignalIcon from "@mui/icons-material/SignalCellularAltRounded";
import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { useWatch } from "../../../../core/state/react.tsx";
import { color, mix } from "../../../../core/theme/css_colors.ts";
import { ShimmerSkeleton } from "../../../../core/widget/motion/skeleton.tsx";
import { StatusPill } from "../../../../core/widget/status_pill.tsx";
import type { OutboundInfo } from "../../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { proxyPingStyleNotifierProvider } from "../../data/proxy_list_preferences.ts";
import { isValidDelay, OutboundInfoCard } from "../../model/outbound_info_card.ts";
import { delayColor } from "../../model/speed_text.ts";
import { OutboundStateIcon } from "../outbound_state_icon.tsx";

/** How fast a proxy answers, or what keeps it from answering. */
export function ProxyDelay({ proxy }: { proxy: OutboundInfo }) {
  const texts = useTranslations().pages.proxies.status;
  const style = useWatch(proxyPingStyleNotifierProvider);
  switch (OutboundInfoCard.rowState(proxy)) {
    case "ready":
      return style === "signal" ? (
        <Signal delay={proxy.urlTestDelay} />
      ) : (
        <StatusPill tone={delayColor(proxy.urlTestDelay)}>{proxy.urlTestDelay}</StatusPill>
      );
    case "pingFailed":
      return <CloseIcon fontSize="small" color="error" titleAccess={texts.failed} />;
    case "failed":
      return (
        <Typography variant="labelMedium" color="error">
          {texts.failed}
        </Typography>
      );
    case "untested":
      return <ShimmerSkeleton width={40} height={24} />;
    case "reconnecting":
      if (style === "signal") return <OutboundStateIcon status={proxy.status} isWarning />;
      // The flag carries the warning. Only the highest value stands for a failure here.
      return proxy.urlTestDelay > 0 && proxy.urlTestDelay < 65_535 && <PastDelay delay={proxy.urlTestDelay} />;
    case "resting":
      return <LastDelay proxy={proxy} />;
    default:
      return <OutboundStateIcon status={proxy.status} />;
  }
}

function Signal({ delay }: { delay: number }) {
  const Bars = delay < 300 ? FullSignalIcon : delay < 800 ? FairSignalIcon : WeakSignalIcon;
  return (
    <Box
      role="img"
      aria-label={`${delay} ms`}
      sx={{ display: "grid", "& > *": { gridArea: "1 / 1" }, color: `${delayColor(delay)}.main` }}
    >
      <FullSignalIcon sx={{ opacity: 0.25 }} />
      <Bars />
    </Box>
  );
}

/** Bare digits set it apart from a delay that holds now; faded ones would be too hard to read. */
function PastDelay({ delay }: { delay: number }) {
  return (
    <Typography variant="labelMedium" sx={{ color: pastColors[delayColor(delay)] }}>
      {delay}
    </Typography>
  );
}

/** The plain accents have too little contrast on a selected row that has the focus. */
const pastColors = {
  success: mix(color.success, 50, color.onSuccessContainer),
  warning: mix(color.warning, 50, color.onWarningContainer),
  error: mix(color.error, 50, color.onErrorContainer),
};

/** The last good delay, also after a test that failed. */
function LastDelay({ proxy: { urlTestDelay, sortDelay } }: { proxy: OutboundInfo }) {
  const { resting, failed } = useTranslations().pages.proxies.status;
  const delay = [urlTestDelay, sortDelay].find(isValidDelay);
  return (
    <Box sx={{ display: "flex", alignItems: "center", gap: 0.75, color: "onSurfaceVariant" }}>
      {delay && <PastDelay delay={delay} />}
      {!delay && urlTestDelay !== 0 && <CloseIcon color="error" sx={{ fontSize: 16 }} titleAccess={failed} />}
      <AsleepIcon sx={{ fontSize: 16 }} titleAccess={resting} />
    </Box>
  );
}
