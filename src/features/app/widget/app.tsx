import { lazy, Suspense, useEffect } from "react";
import { localePreferencesProvider } from "../../../core/localization/locale_preferences.ts";
import { toolkitTextsProvider } from "../../../core/localization/toolkit_texts.ts";
import { SnackBarHost } from "../../../core/notification/snack_bar_host.tsx";
import { activeBreakpointNotifierProvider } from "../../../core/router/adaptive_layout/active_breakpoint_notifier.ts";
import { useBreakpoint } from "../../../core/router/adaptive_layout/breakpoint.ts";
import { ErrorBoundary } from "../../../core/router/error_boundary.tsx";
import { OverlayHost } from "../../../core/router/overlay_host.tsx";
import { RoutedPages } from "../../../core/router/routed_pages.tsx";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { systemColorSchemesProvider } from "../../../core/theme/system_color_schemes.ts";
import { themePreferencesProvider } from "../../../core/theme/theme_preferences.ts";
import { AppThemeProvider } from "../../../core/theme/theme_provider.tsx";
import { PlatformUtils } from "../../../core/utils/device/platform_utils.ts";
import { ProfilesUpdatePillPlace } from "../../profile/widget/updates/profiles_update_pill_place.tsx";
import { ShortcutWrapper } from "../../shortcut/shortcut_wrapper.tsx";
import { followAppLifecycle } from "../notifier/follow_app_lifecycle.ts";
import { MotionSwitch } from "./motion_switch.tsx";
import { SystemBars } from "./system_bars.tsx";
import { WindowWrapper } from "./window_wrapper.tsx";

const SideBarStatsOverview = lazy(() => import("../../stats/widget/side_bar_stats_overview.tsx"));

/** The root view. */
export function App() {
  const app = useContainer();
  useEffect(() => followAppLifecycle(app), [app]);
  useEffect(() => {
    const services = import("../notifier/keep_services.ts"); // the first page doesn't wait for their code
    const end = services.then(({ keepServices }) => keepServices(app));
    return () => void end.then((end) => end());
  }, [app]);

  const breakpoint = useBreakpoint();
  useEffect(() => app.read(activeBreakpointNotifierProvider.notifier).update(breakpoint), [app, breakpoint]);
  useEffect(() => {
    const ask = () => PlatformUtils.readFormFactor(app); // folding and unfolding change the size
    window.addEventListener("resize", ask);
    return () => window.removeEventListener("resize", ask);
  }, [app]);

  return (
    <AppThemeProvider
      mode={useWatch(themePreferencesProvider)}
      locale={useWatch(localePreferencesProvider)}
      schemes={useWatch(systemColorSchemesProvider, ({ value }) => value)}
      toolkitTexts={useWatch(toolkitTextsProvider, ({ value }) => value)}
    >
      <SystemBars />
      <MotionSwitch />
      <WindowWrapper>
        <ShortcutWrapper>
          <SnackBarHost>
            <RoutedPages
              sideBarStats={
                <ErrorBoundary>
                  <Suspense>
                    <SideBarStatsOverview />
                  </Suspense>
                </ErrorBoundary>
              }
            />
            <OverlayHost />
            <ErrorBoundary>
              <ProfilesUpdatePillPlace />
            </ErrorBoundary>
          </SnackBarHost>
        </ShortcutWrapper>
      </WindowWrapper>
    </AppThemeProvider>
  );
}
