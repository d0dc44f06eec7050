/*
 * Renders the page on which one profile is edited, from the state that its notifier keeps. Until
 * there is a value, the page shows progress or the failure; then `Details` lays out the form and,
 * depending on the profile's protection, the configuration. Edits go to the notifier and come back
 * through the watched state, so the components here hold next to nothing themselves. Saving locks
 * the content, and leaves the page when it succeeds.
 */
import CheckIcon from "@mui/icons-material/CheckRounded";
import ErrorIcon from "@mui/icons-material/ErrorOutlineRounded";
import LockIcon from "@mui/icons-material/LockRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import CircularProgress from "@mui/material/CircularProgress";
import Typography from "@mui/material/Typography";
import { lazy, Suspense, useCallback, useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { ErrorPresenter } from "../../../core/model/error_presenter.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { goRouterNotiferProvider, shownPage } from "../../../core/router/go_router_notifer.ts";
import type { AsyncValue } from "../../../core/state/async_value.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { EmptyState } from "../../../core/widget/empty_state.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import { ConfigEditor } from "../config_editor/config_editor.tsx";
import { profileLockProvider } from "../data/profile_lock_provider.ts";
import type { EditableConfig } from "./editable_config.ts";
import {
  type ProfileDetailsNotifier,
  type ProfileDetailsState,
  profileDetailsNotifierProvider,
} from "./profile_details_notifier.ts";
import { ProfileForm } from "./profile_form.tsx";

/**
 * Loaded only once a configuration that isn't JSON is shown.
 */
const TextView = lazy(() => import("../json_editor/text_view.tsx"));

export default function ProfileDetailsPage({ id }: { id: string }) {
  const t = useTranslations();
  const { value, error } = useWatch(profileDetailsNotifierProvider(id));
  // A value goes before an error, so the edits stay on screen even if a state should carry both.
  if (value) return <Details id={id} state={value} />;
  return (
    <PageScaffold title={t.pages.profileDetails.title}>
      {error === undefined ? <Progress /> : <LoadFailure error={error} />}
    </PageScaffold>
  );
}

function LoadFailure({ error }: { error: unknown }) {
  const { type, message = "" } = ErrorPresenter.errorToPair(useTranslations(), error);
  return <EmptyState icon={<ErrorIcon />} title={type} message={message} />;
}

function Details({ id, state }: { id: string; state: ProfileDetailsState }) {
  const { common, pages } = useTranslations();
  const app = useContainer();
  const notifier = useWatch(profileDetailsNotifierProvider(id).notifier);
  const { profile, config, loadingState, isDetailsChanged } = state;
  // Undefined until the lock is known, which shows progress. With `fields` the editor is shown and
  // the form has a note; with `full` a note takes the editor's place.
  const protection = useWatch(profileLockProvider(profile.id), ({ value }) => value?.protection);
  // Meanwhile the button shows progress and the content is inert, so nothing is typed that the
  // running save would miss.
  const isSaving = loadingState.kind === "loading";
  const save = async () => {
    if (profile.userOverride?.name === "") return; // its field says so
    // After a failure the notifier has already told the user why, so the page just stays open with
    // the edits.
    if (!(await notifier.save())) return;
    app.read(inAppNotificationControllerProvider).showSuccessToast(pages.profiles.msg.save.success);
    // The user may have left during the save. Popping would then close another page, so both the
    // route and the id must still be this profile's.
    const { route, parameters } = shownPage(app.read(goRouterNotiferProvider)) ?? {};
    if (route?.name === "profileDetails" && parameters?.id === id) app.read(goRouterNotiferProvider.notifier).pop();
  };
  return (
    <PageScaffold
      title={pages.profileDetails.title}
      actions={
        <Button startIcon={<CheckIcon />} loading={isSaving} disabled={!isDetailsChanged} onClick={save}>
          {common.save}
        </Button>
      }
    >
      <Box inert={isSaving}>
        <ProfileForm
          profile={profile}
          hasLockedFields={protection === "fields"}
          onChoice={(choice) => notifier.setUserOverride(choice)}
        />
        {protection === undefined && <Progress />}
        {protection === "full" && <LockedNote />}
        {(protection === "none" || protection === "fields") && <Config config={config} notifier={notifier} />}
      </Box>
    </PageScaffold>
  );
}

interface ConfigProps {
  config: AsyncValue<EditableConfig>;
  notifier: ProfileDetailsNotifier;
}

function Config({ config, notifier }: ConfigProps) {
  const t = useTranslations();
  const { value, error } = config;
  if (error !== undefined) {
    return <Typography sx={{ p: 2, textAlign: "center" }}>{ErrorPresenter.presentShortError(t, error)}</Typography>;
  }
  if (!value) return <Progress />;
  // `setContent` leaves `isJson` as it was, so the editor isn't swapped for another while the user
  // types, even if the text stops or starts being valid JSON.
  if (!value.isJson) return <PlainConfig text={value.text} notifier={notifier} />;
  return <ConfigEditor config={value.text} onChanged={(text, rename) => notifier.setContent(text, rename)} />;
}

function PlainConfig({ text, notifier }: { text: string; notifier: ProfileDetailsNotifier }) {
  const { common, pages } = useTranslations();
  // Typed text comes back as a new `text` on each change. The state keeps the first object, so
  // `TextView` isn't handed a new one while the user types in it.
  const [shown] = useState({ text });
  // Stays the same between renders, like `shown`, so typing gives the text view no new props from
  // here.
  const onTyped = useCallback((read: () => string) => notifier.setContent(read()), [notifier]);
  return (
    <Box sx={{ display: "grid", gridTemplateColumns: "minmax(0, 1fr)", gap: 2, pt: 3 }}>
      <Typography variant="bodyMedium" color="textSecondary" sx={{ px: 2 }}>
        {pages.configEditor.unparsable}
      </Typography>
      <Box dir="ltr" sx={plainText}>
        <Suspense>
          <TextView label={common.configuration} shown={shown} onTyped={onTyped} />
        </Suspense>
      </Box>
    </Box>
  );
}

/**
 * In a viewport 1000px high the field takes 600px; below about 533px it stays at 320px.
 */
const plainText = {
  display: "flex",
  height: "max(320px, 60dvh)",
  overflow: "hidden",
  border: 1,
  borderColor: "outline",
  borderRadius: 2,
};

function LockedNote() {
  const { fullMsg } = useTranslations().pages.profiles.protection;
  return (
    <Box sx={{ display: "grid", justifyItems: "center", gap: 2, p: 4, textAlign: "center", color: "onSurfaceVariant" }}>
      <LockIcon sx={{ fontSize: 40 }} />
      <Typography>{fullMsg}</Typography>
    </Box>
  );
}

const Progress = () => <CircularProgress sx={{ display: "block", m: "48px auto" }} />;
