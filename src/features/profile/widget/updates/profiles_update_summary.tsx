import AllGoodIcon from "@mui/icons-material/AutoAwesomeRounded";
import UpdatedIcon from "@mui/icons-material/CloudDoneRounded";
import FailedIcon from "@mui/icons-material/CloudOffRounded";
import DeleteSweepIcon from "@mui/icons-material/DeleteSweepOutlined";
import FileIcon from "@mui/icons-material/DescriptionRounded";
import ErrorIcon from "@mui/icons-material/ErrorOutlineRounded";
import NothingIcon from "@mui/icons-material/InboxRounded";
import NoLinkIcon from "@mui/icons-material/LinkOffRounded";
import StaleIcon from "@mui/icons-material/TimerOffRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import Stack from "@mui/material/Stack";
import Typography from "@mui/material/Typography";
import { type ReactNode, useState } from "react";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { ErrorPresenter } from "../../../../core/model/error_presenter.ts";
import { useContainer } from "../../../../core/state/react.tsx";
import { DateTimeFormatter } from "../../../../core/utils/format/date_time_formatter.ts";
import { ProfilesUpdateRun, type ProfileUpdateItem } from "../../model/profiles_update_run.ts";
import { profilesUpdateRunProvider } from "../../notifier/profiles_update_run_notifier.ts";
import { deleteInactive } from "../../notifier/remove_inactive_profiles.ts";
import { ProfilesToDelete, useKept } from "../profiles_to_delete.tsx";

/** What came of an update of all subscriptions. */
export function ProfilesUpdateSummary({ run }: { run: ProfilesUpdateRun }) {
  const t = useTranslations();
  const texts = t.pages.profiles.updateAll;
  const failures = ProfilesUpdateRun.failures(run);
  const stale = ProfilesUpdateRun.stale(run);
  return (
    <Stack sx={{ gap: 1.5 }}>
      <Box sx={{ display: "flex", flexWrap: "wrap", gap: 1, "& > *": { flex: "1 1 0", minWidth: "min-content" } }}>
        <Stat tone="success" icon={<UpdatedIcon />} label={texts.stat.updated} value={ProfilesUpdateRun.updated(run)} />
        <Stat tone="neutral" icon={<FileIcon />} label={texts.stat.files} value={run.localCount} />
        <Stat tone="error" icon={<FailedIcon />} label={texts.stat.failed} value={failures.length} />
      </Box>
      {ProfilesUpdateRun.total(run) === 0 && <Note icon={<NothingIcon />}>{texts.none}</Note>}
      {ProfilesUpdateRun.total(run) > 0 && failures.length === 0 && (
        <Note icon={<AllGoodIcon color="success" />}>{texts.allGood}</Note>
      )}
      {run.localCount > 0 && <Note icon={<NoLinkIcon />}>{texts.local({ count: run.localCount })}</Note>}
      {failures
        .filter((item) => !stale.includes(item))
        .map(({ profile, error }) => (
          <Note key={profile.id} icon={<ErrorIcon color="error" />}>
            <Typography component="span" color="textPrimary" sx={{ display: "block" }}>
              <bdi>{profile.name}</bdi>
            </Typography>
            {ErrorPresenter.presentShortError(t, error)}
          </Note>
        ))}
      {stale.length > 0 && <StaleBox items={stale} />}
    </Stack>
  );
}

interface StatProps {
  tone: "success" | "neutral" | "error";
  icon: ReactNode;
  label: string;
  value: number;
}

const tones = {
  success: { bgcolor: "successContainer", color: "onSuccessContainer" },
  neutral: { bgcolor: "surfaceContainerHighest", color: "onSurfaceVariant" },
  error: { bgcolor: "errorContainer", color: "onErrorContainer" },
};

function Stat({ tone, icon, label, value }: StatProps) {
  return (
    <Stack
      sx={{ alignItems: "center", px: 1, py: 1.5, borderRadius: 4, opacity: value === 0 ? 0.5 : 1, ...tones[tone] }}
    >
      {icon}
      <Typography variant="headlineSmall">{value}</Typography>
      <Typography variant="bodySmall" sx={{ textAlign: "center", overflowWrap: "normal" }}>
        {label}
      </Typography>
    </Stack>
  );
}

function Note({ icon, children }: { icon: ReactNode; children: ReactNode }) {
  return (
    <Stack direction="row" sx={{ gap: 1.5 }}>
      {icon}
      <Typography variant="bodyMedium" component="div" sx={{ alignSelf: "center" }}>
        {children}
      </Typography>
    </Stack>
  );
}

/** Offers to delete the subscriptions that have been failing for days. */
function StaleBox({ items }: { items: readonly ProfileUpdateItem[] }) {
  const t = useTranslations();
  const app = useContainer();
  const texts = t.pages.profiles.updateAll.stale;
  const [kept, setKept] = useKept(items);
  const [isDeleting, setDeleting] = useState(false);
  const chosen = items.map(({ profile }) => profile).filter(({ id }) => !kept.includes(id));

  const remove = async () => {
    setDeleting(true);
    await deleteInactive(app, chosen);
    app.read(profilesUpdateRunProvider.notifier).forget(new Set(chosen.map(({ id }) => id)));
    setDeleting(false);
  };
  return (
    <Box sx={{ p: 2, border: 1, borderColor: "errorContainer", borderRadius: 4 }}>
      <Note icon={<StaleIcon color="error" />}>
        <Typography variant="titleSmall" component="h3" color="error">
          {texts.title}
        </Typography>
      </Note>
      <Typography variant="bodySmall" sx={{ py: 1 }}>
        {texts.hint}
      </Typography>
      <ProfilesToDelete
        profiles={items.map(({ profile, failingSince = new Date(), error }) => ({
          profile,
          reason: [
            texts.since({ date: DateTimeFormatter.formatDay(failingSince, t) }),
            ErrorPresenter.presentShortError(t, error),
          ].join(" · "),
        }))}
        kept={kept}
        onChange={setKept}
        disabled={isDeleting}
      />
      <Button
        variant="tonal"
        color="error"
        startIcon={<DeleteSweepIcon />}
        loading={isDeleting}
        loadingPosition="start"
        disabled={chosen.length === 0}
        onClick={remove}
        sx={{ display: "flex", ml: "auto", mt: 1 }}
      >
        {texts.delete({ count: chosen.length })}
      </Button>
    </Box>
  );
}
