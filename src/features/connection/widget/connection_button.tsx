import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import { lazy, type ReactNode, Suspense } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { bottomSheetsNotifierProvider } from "../../../core/router/bottom_sheets/bottom_sheets_notifier.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { useMutation } from "../../../core/utils/async/use_mutation.ts";
import { AnimatedSwitch } from "../../../core/widget/motion/animated_switch.tsx";
import { AnimatedText } from "../../../core/widget/motion/animated_text.tsx";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { connectionLook } from "../model/connection_look.ts";
import { Disconnected, HotReloading, NotResponding } from "../model/connection_status.ts";
import { connectionHealthProvider } from "../notifier/connection_health.ts";
import { connectionNotifierProvider } from "../notifier/connection_notifier.ts";
import { EclipseButton } from "./eclipse/eclipse_button.tsx";
import { isNowruz } from "./nowruz.ts";

const ChainBadge = lazy(() => import("./chain_badge.tsx"));
const NowruzMark = lazy(() => import("./nowruz_mark.tsx"));

/** Starts and stops the tunnel, and tells how it is doing. What else there is to tell stands below. */
export function ConnectionButton({ children }: { children: ReactNode }) {
  const t = useTranslations();
  const app = useContainer();
  const state = useWatch(connectionNotifierProvider);
  const health = useWatch(connectionHealthProvider);
  const isHoldAsked = useWatch(ConfigOptions.killSwitchHoldToStop);

  const status = state.value;
  const { look, accent, statusLine } = connectionLook(state, health, t);
  const canStart = look === "idle" || look === "error";
  const canStop = !canStart && look !== "loading" && look !== "stopping";
  const { start } = useMutation(); // who taps twice is asked once
  const toggle = () => void app.read(connectionNotifierProvider.notifier).toggleConnection();
  const explainHold = () => app.read(inAppNotificationControllerProvider).showInfoToast(t.pages.killSwitch.stopHint);
  const mustHold = canStop && isHoldAsked;
  const canRetry = look === "error" || status instanceof NotResponding;
  const hint = mustHold ? t.pages.killSwitch.holdToStop : canRetry ? t.connection.tapToRetry : "";
  const failure = status instanceof Disconnected ? status.connectionFailure : undefined;
  const showFailure = () => failure && void app.read(dialogNotifierProvider).showCustomAlertFromErr(failure.present(t));

  return (
    <Box sx={{ display: "grid", justifyItems: "center", textAlign: "center" }}>
      <EclipseButton
        look={look}
        accent={accent}
        statusLine={statusLine}
        hint={hint}
        onTap={canStart ? () => start(() => connect(app)) : mustHold ? explainHold : canStop ? toggle : undefined}
        onHold={mustHold ? toggle : undefined}
        details={failure && { label: t.connection.errorDetails, onOpen: showFailure }}
        mark={
          isNowruz(new Date()) ? (
            <Suspense>
              <NowruzMark isOpen={look === "connected" || status instanceof HotReloading} />
            </Suspense>
          ) : undefined
        }
      >
        {health?.chain && (
          <Suspense>
            <ChainBadge />
          </Suspense>
        )}
      </EclipseButton>
      <Box role="status" sx={{ mt: 1.5, minHeight: 24 }}>
        <AnimatedText variant="titleMedium">{statusLine}</AnimatedText>
      </Box>
      <Box sx={{ display: "grid", justifyItems: "center", alignContent: "start", rowGap: 0.5, minHeight: 64 }}>
        <AnimatedSwitch id={hint}>
          <Typography variant="bodyMedium" color="textSecondary">
            {hint}
          </Typography>
        </AnimatedSwitch>
        {children}
      </Box>
    </Box>
  );
}

async function connect(app: ProviderContainer): Promise<void> {
  const dialogs = app.read(dialogNotifierProvider);
  if (!(await app.read(activeProfileProvider.future))) {
    await dialogs.showNoActiveProfile();
    await app.read(bottomSheetsNotifierProvider).showAddProfile();
  } else if (await dialogs.showExperimentalFeatureNotice()) {
    void app.read(connectionNotifierProvider.notifier).toggleConnection();
  }
}
