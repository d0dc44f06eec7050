import DotIcon from "@mui/icons-material/FiberManualRecordRounded";
import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { useWatch } from "../../../../core/state/react.tsx";
import { cutAfter } from "../../../../core/theme/cut_after.ts";
import { StatusPill } from "../../../../core/widget/status_pill.tsx";
import { type OutboundInfo, Status } from "../../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { proxyFlagNotifierProvider } from "../../data/proxy_list_preferences.ts";
import { OutboundInfoFlag } from "../../model/outbound_flag.ts";
import { OutboundInfoCard } from "../../model/outbound_info_card.ts";
import { ProxyCountryFlag } from "../proxy_country_flag.tsx";

export function ProxyInfoHeader({ outbound }: { outbound: OutboundInfo }) {
  const t = useTranslations();
  const flag = useWatch(proxyFlagNotifierProvider);
  const [status, tone] = statusOf(outbound);
  const type = OutboundInfoCard.typeWithoutStatus(outbound);
  return (
    <Box sx={{ display: "flex", alignItems: "center", gap: 2 }}>
      <ProxyCountryFlag countries={OutboundInfoFlag.flagCountries(outbound, flag)} size={48} />
      <Box sx={{ minWidth: 0 }}>
        <Typography variant="titleLarge" data-selectable sx={cutAfter(2)}>
          <bdi>{OutboundInfoCard.ownName(outbound, t)}</bdi>
        </Typography>
        <Box sx={{ display: "flex", flexWrap: "wrap", gap: 1, pt: 0.5 }}>
          <StatusPill tone={tone} icon={<DotIcon color={tone} />}>
            {t.pages.proxies.status[status]}
          </StatusPill>
          {type && <StatusPill tone="neutral">{type}</StatusPill>}
        </Box>
      </Box>
    </Box>
  );
}

function statusOf(outbound: OutboundInfo) {
  if (outbound.status === Status.CONNECTING) return ["connecting", "primary"] as const;
  if (outbound.status === Status.REGISTERING) return ["registering", "primary"] as const;
  if (outbound.status === Status.SEARCHING) return ["searching", "primary"] as const;
  if (outbound.status === Status.RECONNECTING) return ["reconnecting", "warning"] as const;
  if (outbound.status === Status.FAILED || OutboundInfoCard.isInvalid(outbound)) return ["failed", "error"] as const;
  return ["ready", "success"] as const;
}
