import DnsIcon from "@mui/icons-material/DnsRounded";
import Typography from "@mui/material/Typography";
import type { Translations } from "../../../core/localization/translations.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { dnsHost } from "../../../core/utils/addresses/dns_host.ts";
import { IpGeo } from "../model/ip_geo.ts";
import { DnsLeakResult, LeakTestReport } from "../model/leak_test_report.ts";
import { groupResolvers } from "../model/resolver_groups.ts";
import { AddressTile } from "./address_tile.tsx";
import { Advice, DnsSettingsButton, UseVpnButton } from "./advice.tsx";
import { CheckCard } from "./check_card.tsx";
import { leakColor } from "./leak_color.ts";
import { SubHeading } from "./sub_heading.tsx";
import { useCountryName } from "./use_country_name.ts";

/** Who sees the names of the sites. */
export function DnsCard({ report }: { report: LeakTestReport }) {
  const t = useTranslations().pages.leakTest.dns;
  const nameCountry = useCountryName();
  const verdict = LeakTestReport.dnsVerdict(report);
  const { dns } = report;
  const answered = dns && DnsLeakResult.configuredAnswered(dns);
  return (
    <CheckCard icon={<DnsIcon />} title={t.title} verdict={verdict} summary={summarize(report, t)} about={t.about}>
      <DnsAdvice report={report} />
      {dns?.configuredAddress && (
        <>
          <SubHeading>{t.yourServer}</SubHeading>
          <AddressTile
            label={dns.configuredAddress}
            geo={dns.configured}
            kind={answered ? "configuredDns" : undefined}
            missing={t.notFound}
            showOrganisation
          />
          {answered !== null && (
            <Typography variant="bodySmall" sx={{ color: answered ? undefined : leakColor[verdict] }}>
              {answered ? t.answered : t.notAnsweredShort}
            </Typography>
          )}
        </>
      )}
      {dns && dns.resolvers.length > 0 && <SubHeading>{t.servers}</SubHeading>}
      {groupResolvers(dns?.resolvers ?? []).map(({ first: { geo, kind }, count }) => {
        const name = geo.org || (geo.country && nameCountry(geo.country));
        return <AddressTile key={geo.ip} label={count > 1 ? `${name}  ×${count}` : name} geo={geo} kind={kind} />;
      })}
    </CheckCard>
  );
}

function summarize(report: LeakTestReport, t: Translations["pages"]["leakTest"]["dns"]): string {
  const resolvers = report.dns?.resolvers ?? [];
  const has = (wanted: string) => resolvers.some(({ kind }) => kind === wanted);
  switch (LeakTestReport.dnsVerdict(report)) {
    case "pending":
      return t.checking;
    case "safe":
      return t.safe;
    case "unsure":
      return has("other") ? t.unsure : t.notAnswered;
    case "leak":
      return has("yours") ? t.leak : t.leakCountry;
    case "unknown":
      return t.unknown;
  }
}

function DnsAdvice({ report }: { report: LeakTestReport }) {
  const t = useTranslations().pages.leakTest.dns;
  const verdict = LeakTestReport.dnsVerdict(report);
  const { dns, proxyMode } = report;
  if (!dns) return null;
  if (verdict === "leak") {
    return proxyMode ? (
      <Advice verdict={verdict} text={t.leakTipProxy} action={<UseVpnButton />} />
    ) : (
      <Advice verdict={verdict} text={t.leakTipVpn} action={<DnsSettingsButton />} />
    );
  }
  if (verdict !== "unsure") return null;
  const other = dns.resolvers.find(({ kind }) => kind === "other");
  const configured = dns.configuredAddress ?? "";
  const text = other
    ? t.unsureTip({ org: IpGeo.owner(other.geo) })
    : t.notAnsweredTip({ server: dnsHost(configured) ?? configured });
  return <Advice verdict={verdict} text={text} action={<DnsSettingsButton />} />;
}
