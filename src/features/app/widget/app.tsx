import { useEffect } from "react";
import { localePreferencesProvider } from "../../../core/localization/locale_preferences.ts";
import { toolkitTextsProvider } from "../../../core/localization/toolkit_texts.ts";
import { SnackBarHost } from "../../../core/notification/snack_bar_host.tsx";
import { activeBreakpointNotifierProvider } from "../../../core/router/adaptive_layout/active_breakpoint_notifier.ts";
import { useBreakpoint } from "../../../core/router/adaptive_layout/breakpoint.ts";
import { OverlayHost } from "../../../core/router/overlay_host.tsx";
import { RoutedPages } from "../../../core/router/routed_pages.tsx";
import { useWatch } from "../../../core/state/react.tsx";
import { systemColorSchemesProvider } from "../../../core/theme/system_color_schemes.ts";
import { themePreferencesProvider } from "../../../core/theme/theme_preferences.ts";
import { AppThemeProvider } from "../../../core/theme/theme_provider.tsx";

/** The root view. */
export function App() {
  const breakpoint = useBreakpoint();
  const reported = useWatch(activeBreakpointNotifierProvider.notifier);
  useEffect(() => reported.update(breakpoint), [reported, breakpoint]);
  return (
    <AppThemeProvider
      mode={useWatch(themePreferencesProvider)}
      locale={useWatch(localePreferencesProvider)}
      schemes={useWatch(systemColorSchemesProvider, ({ value }) => value)}
      toolkitTexts={useWatch(toolkitTextsProvider, ({ value }) => value)}
    >
      <SnackBarHost>
        <RoutedPages />
        <OverlayHost />
      </SnackBarHost>
    </AppThemeProvider>
  );
}
