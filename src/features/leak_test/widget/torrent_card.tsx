import CopyIcon from "@mui/icons-material/ContentCopyRounded";
import LinkIcon from "@mui/icons-material/LinkRounded";
import OpenIcon from "@mui/icons-material/OpenInNewRounded";
import TorrentIcon from "@mui/icons-material/SwapVerticalCircleOutlined";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import Typography from "@mui/material/Typography";
import type { Translations } from "../../../core/localization/translations.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { serviceDomains } from "../../../core/model/leak_test_services.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { uriUtilsProvider } from "../../../core/utils/device/uri_utils.ts";
import { CodeText } from "../../../core/widget/text/code_text.tsx";
import { useCopyAndTell } from "../../common/widget/use_copy_and_tell.ts";
import { torrentMagnet } from "../data/outside_pages.ts";
import { IpGeo } from "../model/ip_geo.ts";
import { TorrentLeakState } from "../model/torrent_leak_state.ts";
import { torrentLeakNotifierProvider } from "../notifier/torrent_leak_notifier.ts";
import { AddressTile } from "./address_tile.tsx";
import { Advice, UseVpnButton } from "./advice.tsx";
import { CheckCard } from "./check_card.tsx";

/** Has the user's torrent client show from which address it talks to others. */
export function TorrentCard({ torrent }: { torrent: TorrentLeakState }) {
  const t = useTranslations().pages.leakTest.torrent;
  const check = useWatch(torrentLeakNotifierProvider.notifier);
  const { hash, peers, failed } = torrent;
  const verdict = TorrentLeakState.verdict(torrent);
  const other = peers.find(({ address }) => address.kind === "other")?.address.geo;
  return (
    <CheckCard
      icon={<TorrentIcon />}
      title={t.title}
      verdict={hash ? verdict : null}
      summary={summarize(torrent, t)}
      about={t.about}
      opensAlways
    >
      {verdict === "leak" && <Advice verdict={verdict} text={t.leakTip} action={<UseVpnButton />} />}
      {verdict === "unsure" && other && <Advice verdict={verdict} text={t.unsureTip({ org: IpGeo.owner(other) })} />}
      {hash ? (
        <MagnetLink magnet={torrentMagnet(hash)} />
      ) : (
        <Button variant="tonal" startIcon={<LinkIcon />} onClick={() => check.start()} sx={{ justifySelf: "end" }}>
          {t.start}
        </Button>
      )}
      {failed && (
        <Typography variant="bodySmall" color="error">
          {t.noAnswer({ domain: serviceDomains.addressLeak })}
        </Typography>
      )}
      {peers.map(({ address: { geo, kind }, port }) => (
        <AddressTile key={`${geo.ip} ${port}`} label={t.port({ port })} geo={geo} kind={kind} showOrganisation />
      ))}
    </CheckCard>
  );
}

function MagnetLink({ magnet }: { magnet: string }) {
  const { copied, torrent: t } = useTranslations().pages.leakTest;
  const uris = useWatch(uriUtilsProvider);
  const copy = useCopyAndTell(copied);
  return (
    <>
      <Typography variant="bodyMedium">{t.howTo({ domain: serviceDomains.addressLeak })}</Typography>
      <CodeText>{magnet}</CodeText>
      <Box sx={{ display: "flex", flexWrap: "wrap", justifyContent: "end", gap: 1 }}>
        <Button variant="outlined" startIcon={<CopyIcon />} onClick={() => copy(magnet)}>
          {t.copy}
        </Button>
        <Button variant="tonal" startIcon={<OpenIcon data-directed />} onClick={() => uris.tryLaunch(magnet)}>
          {t.open}
        </Button>
      </Box>
    </>
  );
}

function summarize(torrent: TorrentLeakState, t: Translations["pages"]["leakTest"]["torrent"]): string {
  if (!torrent.hash) return t.idle;
  const verdict = TorrentLeakState.verdict(torrent);
  if (verdict === "leak") return torrent.peers.some(({ address }) => address.kind === "yours") ? t.leak : t.leakCountry;
  return verdict === "safe" ? t.safe : verdict === "unsure" ? t.unsure : t.waiting;
}
