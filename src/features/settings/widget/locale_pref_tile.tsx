import TranslateIcon from "@mui/icons-material/TranslateRounded";
import Box from "@mui/material/Box";
import { type AppLocale, appLocales } from "../../../core/localization/app_locale.ts";
import { localePreferencesProvider } from "../../../core/localization/locale_preferences.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { CountryFlag } from "../../../core/widget/country_flag.tsx";
import { ChoiceRow } from "../../common/widget/choice_row.tsx";

/** Those that most users speak come first. */
const localeOrder = [...new Set<AppLocale>(["en", "fa", ...(Object.keys(appLocales) as AppLocale[])])];

interface Props {
  /** Gets what the user picked, once it is in force. */
  onPicked?: (locale: AppLocale) => void;
}

export function LocalePrefTile({ onPicked }: Props) {
  const { general } = useTranslations().pages.settings;
  const notifier = useWatch(localePreferencesProvider.notifier);
  return (
    <ChoiceRow
      icon={<TranslateIcon />}
      title={general.locale}
      selected={useWatch(localePreferencesProvider)}
      choices={localeOrder}
      present={(locale) => appLocales[locale].localeName}
      pictureOf={flagOf}
      onPick={async (locale) => {
        await notifier.changeLocale(locale);
        onPicked?.(locale);
      }}
      onReset={() => notifier.changeLocale("en")}
    />
  );
}

/** A language of many countries leaves the place free, so that the names stay in line. */
function flagOf(locale: AppLocale) {
  const country = appLocales[locale].flagCountryCode;
  return country ? <CountryFlag country={country} /> : <Box sx={{ flex: "none", width: 32 }} />;
}
