import { keyframes } from "@emotion/react";
import BoltIcon from "@mui/icons-material/BoltRounded";
import NoSignalIcon from "@mui/icons-material/WifiOffRounded";
import SignalIcon from "@mui/icons-material/WifiRounded";
import Box from "@mui/material/Box";
import ButtonBase from "@mui/material/ButtonBase";
import type { ReactNode } from "react";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { useWatch } from "../../../../core/state/react.tsx";
import { longPress } from "../../../../core/widget/focus/long_press.ts";
import { AnimatedSwitch } from "../../../../core/widget/motion/animated_switch.tsx";
import { ShimmerSkeleton } from "../../../../core/widget/motion/skeleton.tsx";
import { Connected, NoAvailableProxies } from "../../../connection/model/connection_status.ts";
import { connectionNotifierProvider } from "../../../connection/notifier/connection_notifier.ts";
import { isValidDelay } from "../../model/outbound_info_card.ts";
import { activeProxyCardProvider } from "../../notifier/active_proxy_card.ts";
import { activeProxyNotifierProvider } from "../../notifier/active_proxy_notifier.ts";

/** How fast the proxy in use answers, while the tunnel is connected; nothing otherwise. */
export function ActiveProxyDelayIndicator() {
  const isVisible = useWatch(
    connectionNotifierProvider,
    ({ value }) => value instanceof Connected || value instanceof NoAvailableProxies,
  );
  return isVisible && <Indicator />;
}

function Indicator() {
  const { connection, pages } = useTranslations();
  const texts = pages.proxies.delay;
  const measured = useWatch(activeProxyNotifierProvider, ({ value }) => value?.urlTestDelay ?? 0);
  const card = useWatch(activeProxyCardProvider);
  // A proxy's delay says nothing while the unblocker before it is not up.
  const delay = card?.serverStep === "waiting" ? 0 : measured;
  const proxy = useWatch(activeProxyNotifierProvider.notifier);
  const test = () => proxy.urlTest();

  if (card?.canSwitchToLowest) {
    return (
      <Pill
        id="offer"
        tone="success"
        label={connection.health.useFastest}
        onTap={() => proxy.switchToLowest(card.groupTag)}
      >
        <BoltIcon fontSize="small" />
        {connection.health.useFastest}
      </Pill>
    );
  }
  if (card?.serverStep === "failed" || card?.hopStep === "failed" || (delay !== 0 && !isValidDelay(delay))) {
    return (
      <Pill id="dead" tone="error" label={texts.unavailable} onTap={test}>
        <NoSignalIcon fontSize="small" />
        {texts.unavailable}
      </Pill>
    );
  }
  return (
    <Pill
      id={delay}
      label={delay ? texts.result({ delay }) : texts.testing}
      onTap={test}
      onLongPress={() => proxy.uploadTest()}
    >
      <SignalIcon fontSize="small" />
      {delay ? (
        <Box component="bdi" sx={{ fontVariantNumeric: "tabular-nums" }}>
          {delay}{" "}
          <Box component="span" sx={{ typography: "bodyMedium", color: "onSurfaceVariant" }}>
            ms
          </Box>
        </Box>
      ) : (
        <ShimmerSkeleton width={44} height={16} />
      )}
    </Pill>
  );
}

interface PillProps {
  /** What comes under another id takes the place of what was there. */
  id: string | number;
  tone?: "success" | "error";
  label: string;
  onTap: () => void;
  onLongPress?: () => void;
  children: ReactNode;
}

/** The button stays while its looks change, and with it the focus. */
function Pill({ id, tone, label, onTap, onLongPress, children }: PillProps) {
  const colors = {
    success: { bgcolor: "successContainer", color: "onSuccessContainer" },
    error: { bgcolor: "errorContainer", color: "onErrorContainer" },
    normal: { bgcolor: "surfaceContainerHigh", color: "onSurface" },
  }[tone ?? "normal"];
  return (
    <ButtonBase
      aria-label={label}
      onClick={onTap}
      {...longPress(onLongPress)}
      sx={{ my: 0.25, borderRadius: "18px", "&::after": { content: '""', position: "absolute", inset: "-6px 0" } }}
    >
      <AnimatedSwitch id={id} duration={300} enter={grow}>
        <Box
          sx={{
            display: "flex",
            alignItems: "center",
            gap: 0.75,
            minHeight: 36,
            px: 1.75,
            borderRadius: "18px",
            typography: "titleSmall",
            ...colors,
          }}
        >
          {children}
        </Box>
      </AnimatedSwitch>
    </ButtonBase>
  );
}

const grow = keyframes({ from: { opacity: 0, transform: "scale(0.94)" } });
