import OrganizationIcon from "@mui/icons-material/BusinessRounded";
import CopyIcon from "@mui/icons-material/ContentCopyRounded";
import ServerIcon from "@mui/icons-material/DnsOutlined";
import ErrorIcon from "@mui/icons-material/ErrorOutlineRounded";
import CountryIcon from "@mui/icons-material/FlagOutlined";
import AddressIcon from "@mui/icons-material/LanguageRounded";
import UnlockedIcon from "@mui/icons-material/LockOpenRounded";
import TagIcon from "@mui/icons-material/SellOutlined";
import UpdateIcon from "@mui/icons-material/UpdateRounded";
import Box from "@mui/material/Box";
import IconButton from "@mui/material/IconButton";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { jsonExporterProvider } from "../../../../core/notification/json_exporter.ts";
import { useContainer } from "../../../../core/state/react.tsx";
import type { OutboundInfo } from "../../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { OutboundInfoFlag } from "../../model/outbound_flag.ts";
import { Speeds } from "../speed_test/speeds.tsx";
import { InsecureProxyNote } from "../warnings/insecure_proxy_note.tsx";
import { NoteBox } from "../warnings/note_box.tsx";
import { ServerUpgradeNote } from "../warnings/server_upgrade_note.tsx";

/** What is wrong with an outbound, where it leads, and how fast it is. */
export function OutboundInfoWidget({ outbound }: { outbound: OutboundInfo }) {
  const { dialogs, pages } = useTranslations();
  const { insecure, ipInfo, serverUpgrade } = pages.proxies;
  const texts = dialogs.proxyInfo;
  const { error, insecureReason, needsUpgrade, ipinfo, host, port, tag, tagDisplay } = outbound;
  const server = OutboundInfoFlag.serverInfo(outbound);
  const rows: readonly (readonly [ReactNode, string, string | undefined])[] = [
    [<AddressIcon key="ip" />, texts.ip, ipinfo?.ip],
    [<CountryIcon key="server" />, ipInfo.serverCountry, server?.countryCode],
    [<CountryIcon key="exit" />, server ? ipInfo.exitCountry : texts.country, ipinfo?.countryCode],
    [<OrganizationIcon key="org" />, texts.organization, ipinfo?.org],
    [<ServerIcon key="host" />, texts.server, host && port ? `${host}:${port}` : host],
    [<TagIcon key="tag" />, texts.fullTag, tag === tagDisplay ? "" : tag],
  ];
  return (
    <>
      {error && <FailureReason error={error} />}
      {insecureReason && (
        <NoteBox tone="error" icon={<UnlockedIcon fontSize="small" />} title={insecure.title}>
          <InsecureProxyNote reason={insecureReason} />
        </NoteBox>
      )}
      {needsUpgrade.length > 0 && (
        <NoteBox tone="warning" icon={<UpdateIcon fontSize="small" />} title={serverUpgrade.title}>
          <ServerUpgradeNote upgrades={needsUpgrade} />
        </NoteBox>
      )}
      <Box component="dl" sx={{ display: "grid", gap: 1.5, m: 0, "&:empty": { display: "none" } }}>
        {rows.map(([icon, label, value]) => value && <InfoRow key={label} {...{ icon, label, value }} />)}
      </Box>
      <Typography variant="titleSmall" component="h3" color="primary">
        {texts.speed}
      </Typography>
      <Speeds outbound={outbound} />
    </>
  );
}

function InfoRow({ icon, label, value }: { icon: ReactNode; label: string; value: string }) {
  return (
    <Box sx={{ display: "flex", flexWrap: "wrap", alignItems: "center", columnGap: 1.5, "& dt": { flexGrow: 1 } }}>
      {icon}
      <Typography component="dt" variant="bodyMedium">
        {label}
      </Typography>
      <Typography component="dd" variant="titleSmall" color="textPrimary" data-selectable sx={{ m: 0 }}>
        <bdi>{value}</bdi>
      </Typography>
    </Box>
  );
}

/** What the core says of a server that answers strangers as an ordinary web site. */
const rejected = "did not accept this client and answered as its camouflage site";

function FailureReason({ error }: { error: string }) {
  const { common, dialogs } = useTranslations();
  const app = useContainer();
  return (
    <NoteBox
      tone="error"
      icon={<ErrorIcon fontSize="small" />}
      title={dialogs.proxyInfo.error}
      action={
        <IconButton
          color="inherit"
          aria-label={common.addToClipboard}
          onClick={() => app.read(jsonExporterProvider).copy("the proxy's failure", error)}
          sx={{ m: -1.5 }}
        >
          <CopyIcon fontSize="small" />
        </IconButton>
      }
    >
      {error.includes(rejected) && <Typography variant="bodyMedium">{dialogs.proxyInfo.realityRejected}</Typography>}
      <Typography variant="bodySmall" dir="ltr" data-selectable sx={{ fontFamily: "monospace" }}>
        {error}
      </Typography>
    </NoteBox>
  );
}
