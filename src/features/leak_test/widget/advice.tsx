import DnsIcon from "@mui/icons-material/DnsRounded";
import TipIcon from "@mui/icons-material/LightbulbOutlined";
import RouteIcon from "@mui/icons-material/RouteRounded";
import VpnIcon from "@mui/icons-material/VpnLockRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useRouter } from "../../../core/router/go_router_notifer.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { tint } from "../../../core/theme/css_colors.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import type { LeakVerdict } from "../model/leak_verdict.ts";
import { leakColor } from "./leak_color.ts";

interface Props {
  verdict: LeakVerdict;
  text: string;
  icon?: ReactNode;
  /** The button that leads to the remedy. */
  action?: ReactNode;
}

/** What the user can do about a finding. */
export function Advice({ verdict, text, icon = <TipIcon fontSize="small" />, action }: Props) {
  const tone = leakColor[verdict];
  return (
    <Box
      sx={{
        display: "grid",
        gap: 1.25,
        p: 1.5,
        borderRadius: 3.5,
        bgcolor: tint(tone, 8),
        border: `1px solid ${tint(tone, 25)}`,
      }}
    >
      <Box sx={{ display: "flex", gap: 1.25, "& svg": { color: tone } }}>
        {icon}
        <Typography variant="bodyMedium" sx={{ minWidth: 0, overflowWrap: "anywhere" }}>
          {text}
        </Typography>
      </Box>
      {action && <Box sx={{ justifySelf: "end" }}>{action}</Box>}
    </Box>
  );
}

export function UseVpnButton() {
  const { useVpn } = useTranslations().pages.leakTest.action;
  const serviceMode = useWatch(ConfigOptions.serviceMode.notifier);
  return (
    <Button variant="tonal" startIcon={<VpnIcon />} onClick={() => serviceMode.update("tun")}>
      {useVpn}
    </Button>
  );
}

export function DnsSettingsButton() {
  const { dnsSettings } = useTranslations().pages.leakTest.action;
  const router = useRouter();
  return (
    <Button variant="outlined" startIcon={<DnsIcon />} onClick={() => router.go("dnsOptions")}>
      {dnsSettings}
    </Button>
  );
}

export function RoutingSettingsButton() {
  const { routingSettings } = useTranslations().pages.leakTest.action;
  const router = useRouter();
  return (
    <Button variant="outlined" startIcon={<RouteIcon />} onClick={() => router.go("routingOptions")}>
      {routingSettings}
    </Button>
  );
}
