import LanIcon from "@mui/icons-material/LanRounded";
import Typography from "@mui/material/Typography";
import type { Translations } from "../../../core/localization/translations.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { IpGeo } from "../model/ip_geo.ts";
import { LeakTestReport } from "../model/leak_test_report.ts";
import { AddressTile } from "./address_tile.tsx";
import { Advice, RoutingSettingsButton } from "./advice.tsx";
import { CheckCard } from "./check_card.tsx";

/** Whether IPv6 goes around a proxy that carries only IPv4. */
export function IpVersionsCard({ report }: { report: LeakTestReport }) {
  const t = useTranslations().pages.leakTest.ipv6;
  const verdict = LeakTestReport.ipv6Verdict(report);
  const { families } = report;
  const ipv6 = families?.ipv6;
  // That none gets out is only known when the test could tell.
  const missing = verdict === "unknown" ? undefined : t.noAnswer;
  return (
    <CheckCard icon={<LanIcon />} title={t.title} verdict={verdict} summary={summarize(report, t)} about={t.about}>
      {verdict === "leak" && <Advice verdict={verdict} text={t.leakTip} action={<RoutingSettingsButton />} />}
      {verdict === "unsure" && ipv6 && (
        <Advice
          verdict={verdict}
          text={t.unsureTip({ org: IpGeo.owner(ipv6.geo) })}
          action={<RoutingSettingsButton />}
        />
      )}
      {families && (
        <>
          <AddressTile label="IPv4" geo={families.ipv4} showOrganisation showDetails />
          <AddressTile
            label="IPv6"
            geo={ipv6?.geo ?? null}
            kind={ipv6?.kind}
            missing={missing}
            showOrganisation
            showDetails
          />
        </>
      )}
      {families?.preferred && (
        <Typography variant="bodySmall" color="textSecondary">
          {t.preferred}: <bdi>{families.preferred}</bdi>
          {families.fallback && `  ·  ${t.fallback}: ${families.fallback}`}
        </Typography>
      )}
    </CheckCard>
  );
}

function summarize(report: LeakTestReport, t: Translations["pages"]["leakTest"]["ipv6"]): string {
  const ipv6 = report.families?.ipv6;
  switch (LeakTestReport.ipv6Verdict(report)) {
    case "pending":
      return t.checking;
    case "safe":
      return ipv6 ? t.safe : t.none;
    case "unsure":
      return t.unsure;
    case "leak":
      return ipv6?.kind === "yourCountry" ? t.leakCountry : t.leak;
    case "unknown":
      return t.unknown;
  }
}
