import FeedbackIcon from "@mui/icons-material/FeedbackOutlined";
import MoreVertIcon from "@mui/icons-material/MoreVertRounded";
import OpenInNewIcon from "@mui/icons-material/OpenInNewRounded";
import Box from "@mui/material/Box";
import IconButton from "@mui/material/IconButton";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { appInfoProvider } from "../../../core/model/app_info_provider.ts";
import { ErrorPresenter } from "../../../core/model/error_presenter.ts";
import { webAddresses } from "../../../core/model/web_addresses.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { jsonExporterProvider } from "../../../core/notification/json_exporter.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { useContainer, useListen, useWatch } from "../../../core/state/react.tsx";
import { uriUtilsProvider } from "../../../core/utils/device/uri_utils.ts";
import { Section } from "../../../core/widget/lists/section.tsx";
import { SettingRow } from "../../../core/widget/lists/setting_row.tsx";
import { Logo } from "../../../core/widget/logo.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import { AdaptiveMenu } from "../../../core/widget/sheets/adaptive_menu.tsx";
import { appUpdateNotifierProvider } from "../../app_update/notifier/app_update_notifier.ts";

export default function AboutPage() {
  const { about } = useTranslations().pages;
  const app = useContainer();
  useUpdateOutcome();
  return (
    <PageScaffold title={about.title} actions={<CopyMenu />}>
      <AppHeader />
      <Section>
        <SettingRow
          kind="action"
          title={about.reportProblem}
          subtitle={about.reportProblemMsg}
          picture={<FeedbackIcon color="action" />}
          onClick={() => app.read(dialogNotifierProvider).showReportProblem()}
        />
        <OutsideRow title={about.sourceCode} uri={webAddresses.source} />
        <OutsideRow title={about.termsAndConditions} uri={webAddresses.terms} />
        <OutsideRow title={about.privacyPolicy} uri={webAddresses.privacy} />
      </Section>
    </PageScaffold>
  );
}

/** Tells what an update check reports while the page is shown. */
function useUpdateOutcome() {
  const t = useTranslations();
  const toasts = useWatch(inAppNotificationControllerProvider);
  const dialogs = useWatch(dialogNotifierProvider);
  const currentVersion = useWatch(appInfoProvider, ({ value }) => value?.presentVersion ?? "");
  useListen(appUpdateNotifierProvider, (_, state) => {
    switch (state.name) {
      case "initial":
        return;
      case "notAvailable":
        return toasts.showSuccessToast(t.pages.about.notAvailableMsg);
      case "available":
      case "ignored":
        return void dialogs.showNewVersion({ currentVersion, newVersion: state.newVersion, canIgnore: false });
      case "error":
        return toasts.showErrorToast(ErrorPresenter.presentShortError(t, state.error));
    }
  });
}

/** For whoever asks the user which app this is. */
function CopyMenu() {
  const { common } = useTranslations();
  const app = useContainer();
  const info = useWatch(appInfoProvider, ({ value }) => value?.format() ?? "");
  return (
    <AdaptiveMenu
      items={[
        { title: common.addToClipboard, onTap: () => app.read(jsonExporterProvider).copyQuietly("the version", info) },
      ]}
      builder={(toggle) => (
        <IconButton edge="end" onClick={toggle} aria-label={common.showMore}>
          <MoreVertIcon />
        </IconButton>
      )}
    />
  );
}

function AppHeader() {
  const { common } = useTranslations();
  const version = useWatch(appInfoProvider, ({ value }) => value?.presentVersion);
  return (
    <Box sx={{ display: "flex", alignItems: "center", gap: 2, p: 2 }}>
      <Box sx={{ display: "flex", color: "primary.main" }}>
        <Logo size={64} />
      </Box>
      <Box sx={{ display: "grid", gap: 0.5 }}>
        <Typography variant="titleLarge" component="h2">
          {common.appTitle}
        </Typography>
        <Typography color="textSecondary">
          {common.version} <bdi data-selectable>{version}</bdi>
        </Typography>
      </Box>
    </Box>
  );
}

function OutsideRow({ title, uri }: { title: string; uri: string }) {
  const uris = useWatch(uriUtilsProvider);
  return (
    <SettingRow
      kind="action"
      title={title}
      picture={<OpenInNewIcon data-directed color="action" />}
      onClick={() => uris.tryLaunch(uri)}
    />
  );
}
