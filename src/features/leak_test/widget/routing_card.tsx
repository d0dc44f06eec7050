import RouteIcon from "@mui/icons-material/AltRouteRounded";
import Typography from "@mui/material/Typography";
import { presentRegionName } from "../../../core/localization/region.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { LeakTestReport } from "../model/leak_test_report.ts";
import { Advice, RoutingSettingsButton } from "./advice.tsx";
import { CheckCard } from "./check_card.tsx";
import { SubHeading } from "./sub_heading.tsx";

/** What the user's rules send around the proxy on purpose. */
export function RoutingCard({ report }: { report: LeakTestReport }) {
  const t = useTranslations();
  const { routing: texts, identity } = t.pages.leakTest;
  const verdict = LeakTestReport.routingVerdict(report);
  const { region = null, rules = [] } = report.routing ?? {};
  const named = region && { region: presentRegionName(region, t) };
  const found = named
    ? (rules.length > 0 ? texts.both : texts.region)(named)
    : rules.length > 0
      ? texts.rules
      : texts.safe;
  return (
    <CheckCard
      icon={<RouteIcon />}
      title={texts.title}
      verdict={verdict}
      summary={report.routing ? found : identity.notFound}
      about={texts.about}
    >
      {named && <Advice verdict={verdict} text={texts.regionTip(named)} action={<RoutingSettingsButton />} />}
      {rules.length > 0 && (
        <>
          <Advice verdict={verdict} text={texts.rulesTip} action={!named && <RoutingSettingsButton />} />
          <SubHeading>{texts.yourRules}</SubHeading>
          {rules.map((name, i) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: names may repeat
            <Typography key={i} variant="bodyMedium" sx={{ overflowWrap: "anywhere" }}>
              <bdi>{name}</bdi>
            </Typography>
          ))}
        </>
      )}
    </CheckCard>
  );
}
