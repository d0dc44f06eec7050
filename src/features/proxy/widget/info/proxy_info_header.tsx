import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import type { Translations } from "../../../../core/localization/translations.ts";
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
  const type = OutboundInfoCard.typeWithoutStatus(outbound);
  return (
    <Box sx={{ display: "flex", alignItems: "center", gap: 2 }}>
      <ProxyCountryFlag countries={OutboundInfoFlag.flagCountries(outbound, flag)} size={48} />
      <Box sx={{ minWidth: 0 }}>
        <Typography variant="titleLarge" data-selectable sx={cutAfter(2)}>
          <bdi>{OutboundInfoCard.ownName(outbound, t)}</bdi>
        </Typography>
        <Box sx={{ display: "flex", flexWrap: "wrap", gap: 1, pt: 0.5 }}>
          <ProxyStatus outbound={outbound} t={t} />
          {type && <StatusPill tone="neutral">{type}</StatusPill>}
        </Box>
      </Box>
    </Box>
  );
}

function ProxyStatus({ outbound, t }: { outbound: OutboundInfo; t: Translations }) {
  const texts = t.pages.proxies.status;
  if (outbound.status === Status.CONNECTING) return <StatusPill tone="neutral">{texts.connecting}</StatusPill>;
  if (outbound.status === Status.REGISTERING) return <StatusPill tone="neutral">{texts.registering}</StatusPill>;
  if (outbound.status === Status.SEARCHING) return <StatusPill tone="neutral">{texts.searching}</StatusPill>;
  if (outbound.status === Status.RECONNECTING) return <StatusPill tone="warning">{texts.reconnecting}</StatusPill>;
  const hasFailed = outbound.status === Status.FAILED || OutboundInfoCard.isInvalid(outbound);
  return hasFailed ? (
    <StatusPill tone="error">{texts.failed}</StatusPill>
  ) : (
    <StatusPill tone="success">{texts.ready}</StatusPill>
  );
}
