import { timestampDate } from "@bufbuild/protobuf/wkt";
import Typography from "@mui/material/Typography";
import type { Translations } from "../../../../core/localization/translations.ts";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { DateTimeFormatter } from "../../../../core/utils/format/date_time_formatter.ts";
import type { ServerUpgrade } from "../../../../korvanecore/generated/kcore/outbounds_pb.ts";

/** Until when the core still gets along with an outdated server. */
function serverUpgradeText(t: Translations, { id, removeAt }: ServerUpgrade): string {
  const { realityClassicalKeyShare, unknown } = t.pages.proxies.serverUpgrade;
  const date = removeAt ? DateTimeFormatter.formatDay(timestampDate(removeAt), t) : "";
  return id === "reality_classical_key_share" ? realityClassicalKeyShare({ date }) : unknown({ id, date });
}

export function ServerUpgradeNote({ upgrades }: { upgrades: readonly ServerUpgrade[] }) {
  const t = useTranslations();
  return (
    <>
      {upgrades.map((upgrade) => (
        <Typography key={upgrade.id} variant="bodyMedium">
          {serverUpgradeText(t, upgrade)}
        </Typography>
      ))}
      <Typography variant="bodySmall">{t.pages.proxies.serverUpgrade.advice}</Typography>
    </>
  );
}
