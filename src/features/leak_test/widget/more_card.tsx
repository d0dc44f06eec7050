import ClockIcon from "@mui/icons-material/AccessTimeRounded";
import LocationOffIcon from "@mui/icons-material/LocationOffOutlined";
import OpenIcon from "@mui/icons-material/OpenInNewRounded";
import LanguagesIcon from "@mui/icons-material/TranslateRounded";
import ExploreIcon from "@mui/icons-material/TravelExploreRounded";
import Button from "@mui/material/Button";
import { deviceLocalesProvider } from "../../../core/localization/locale_preferences.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { serviceDomains } from "../../../core/model/leak_test_services.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { uriUtilsProvider } from "../../../core/utils/device/uri_utils.ts";
import { TipRow } from "../../common/widget/tip_row.tsx";
import { outsidePages } from "../data/outside_pages.ts";
import type { LeakTestReport } from "../model/leak_test_report.ts";
import { Advice } from "./advice.tsx";
import { CheckCard } from "./check_card.tsx";
import { useCountryName } from "./use_country_name.ts";

/** What a browser tells besides the address, and what may give away that there is a proxy. */
export function MoreCard({ report: { hints, exit } }: { report: LeakTestReport }) {
  const t = useTranslations().pages.leakTest.more;
  const nameCountry = useCountryName();
  const locales = useWatch(deviceLocalesProvider).value ?? [];
  const uris = useWatch(uriUtilsProvider);
  const country = hints.hints.find(({ source }) => source === "timeZone")?.code;
  const exitCountries = exit.map((address) => address.country).filter(Boolean);
  const isElsewhere = country && exitCountries.length > 0 && !exitCountries.includes(country);
  return (
    <CheckCard icon={<ExploreIcon />} title={t.title} verdict={null} summary={t.verdict} about={t.about}>
      <TipRow icon={<ClockIcon />} label={t.timeZone}>
        {hints.timeZone || Intl.DateTimeFormat().resolvedOptions().timeZone || t.unknown}
      </TipRow>
      <TipRow icon={<LanguagesIcon />} label={t.languages}>
        {[...new Set(locales)].join(", ") || t.unknown}
      </TipRow>
      {isElsewhere && <Advice verdict="unsure" text={t.mismatch({ country: nameCountry(country) })} />}
      <TipRow icon={<LocationOffIcon />}>{t.tipLocation}</TipRow>
      <Button
        variant="outlined"
        startIcon={<OpenIcon data-directed />}
        onClick={() => uris.tryLaunch(outsidePages.fullCheck)}
        sx={{ justifySelf: "end" }}
      >
        {t.test({ domain: serviceDomains.addressLeak })}
      </Button>
    </CheckCard>
  );
}
