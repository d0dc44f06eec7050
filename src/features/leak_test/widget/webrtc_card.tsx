import VideocamIcon from "@mui/icons-material/VideocamRounded";
import type { Translations } from "../../../core/localization/translations.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { verdictOfKind } from "../model/address_kind.ts";
import { IpGeo } from "../model/ip_geo.ts";
import { LeakTestReport } from "../model/leak_test_report.ts";
import { AddressTile } from "./address_tile.tsx";
import { Advice, RoutingSettingsButton, UseVpnButton } from "./advice.tsx";
import { CheckCard } from "./check_card.tsx";

/** What a site learns by asking the browser for a call. */
export function WebRtcCard({ report }: { report: LeakTestReport }) {
  const t = useTranslations().pages.leakTest;
  const verdict = LeakTestReport.webRtcVerdict(report);
  const { webRtc } = report;
  return (
    <CheckCard
      icon={<VideocamIcon />}
      title={t.webrtc.title}
      verdict={verdict}
      summary={summarize(report, t)}
      about={t.webrtc.about}
    >
      <WebRtcAdvice report={report} />
      {webRtc &&
        (
          [
            ["IPv4", webRtc.ipv4],
            ["IPv6", webRtc.ipv6],
          ] as const
        ).map(([family, address]) => (
          <AddressTile
            key={family}
            label={family}
            geo={address?.geo ?? null}
            kind={address?.kind}
            missing={t.webrtc.noAnswer}
            showOrganisation
          />
        ))}
    </CheckCard>
  );
}

function summarize(report: LeakTestReport, { webrtc: t, hero }: Translations["pages"]["leakTest"]): string {
  const { ipv4, ipv6 } = report.webRtc ?? {};
  switch (LeakTestReport.webRtcVerdict(report)) {
    case "pending":
      return t.checking;
    case "safe":
      return ipv4 || ipv6 ? t.safe : t.blocked;
    case "unsure":
      return t.unsure;
    case "leak":
      return ipv4?.kind === "yours" || ipv6?.kind === "yours" ? t.leak : t.leakCountry;
    case "unknown":
      return hero.unknownMsg;
  }
}

function WebRtcAdvice({ report: { webRtc, proxyMode }, report }: { report: LeakTestReport }) {
  const t = useTranslations().pages.leakTest.webrtc;
  const verdict = LeakTestReport.webRtcVerdict(report);
  if (!webRtc) return null;
  const { ipv4, ipv6 } = webRtc;
  if (verdict === "safe") return ipv4 || ipv6 ? null : <Advice verdict={verdict} text={t.blockedTip} />;
  // Perhaps no UDP gets out, and then another try won't help.
  if (verdict === "unknown") return <Advice verdict={verdict} text={t.blockedTip} />;
  if (proxyMode) return <Advice verdict={verdict} text={t.leakTipProxy} action={<UseVpnButton />} />;
  const isSafe = (address: typeof ipv4) => !address || verdictOfKind[address.kind] === "safe";
  if (isSafe(ipv4) && !isSafe(ipv6)) {
    return <Advice verdict={verdict} text={t.leakTipV6} action={<RoutingSettingsButton />} />;
  }
  const other = [ipv4, ipv6].find((address) => address?.kind === "other");
  const isPerhaps = verdict === "unsure" && other;
  return <Advice verdict={verdict} text={isPerhaps ? t.unsureTip({ org: IpGeo.owner(other.geo) }) : t.leakTipVpn} />;
}
