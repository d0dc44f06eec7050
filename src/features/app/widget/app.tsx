import { localePreferencesProvider } from "../../../core/localization/locale_preferences.ts";
import { toolkitTextsProvider } from "../../../core/localization/toolkit_texts.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { SnackBarHost } from "../../../core/notification/snack_bar_host.tsx";
import { OverlayHost } from "../../../core/router/overlay_host.tsx";
import { useWatch } from "../../../core/state/react.tsx";
import { systemColorSchemesProvider } from "../../../core/theme/system_color_schemes.ts";
import { themePreferencesProvider } from "../../../core/theme/theme_preferences.ts";
import { AppThemeProvider } from "../../../core/theme/theme_provider.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";

/** The root view. */
export function App() {
  const t = useTranslations();
  return (
    <AppThemeProvider
      mode={useWatch(themePreferencesProvider)}
      locale={useWatch(localePreferencesProvider)}
      schemes={useWatch(systemColorSchemesProvider, ({ value }) => value)}
      toolkitTexts={useWatch(toolkitTextsProvider, ({ value }) => value)}
    >
      <SnackBarHost>
        <PageScaffold title={t.pages.home.title}>{null}</PageScaffold>
        <OverlayHost />
      </SnackBarHost>
    </AppThemeProvider>
  );
}
