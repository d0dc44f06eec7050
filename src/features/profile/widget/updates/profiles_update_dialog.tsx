import BackgroundIcon from "@mui/icons-material/PictureInPictureAltRounded";
import Button from "@mui/material/Button";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import type { Close } from "../../../../core/router/overlays.ts";
import { useWatch } from "../../../../core/state/react.tsx";
import { AnimatedSwitch } from "../../../../core/widget/motion/animated_switch.tsx";
import { AlertDialog } from "../../../../core/widget/sheets/alert_dialog.tsx";
import { ProfilesUpdateRun } from "../../model/profiles_update_run.ts";
import { profilesUpdateRunProvider } from "../../notifier/profiles_update_run_notifier.ts";
import { ProfilesUpdateRing } from "./profiles_update_ring.tsx";
import { ProfilesUpdateSteps } from "./profiles_update_steps.tsx";
import { ProfilesUpdateSummary } from "./profiles_update_summary.tsx";

/** An update of all subscriptions, step by step, and in the end what came of it. */
export default function ProfilesUpdateDialog({ close }: { close: Close<void> }) {
  const { common, pages } = useTranslations();
  const run = useWatch(profilesUpdateRunProvider);
  if (!run) return null;
  const texts = pages.profiles.updateAll;
  const { finished, items } = run;
  const progress = texts.progress({ done: ProfilesUpdateRun.done(run), total: ProfilesUpdateRun.total(run) });
  const current = ProfilesUpdateRun.current(run)?.profile.name;
  const isAllWell = ProfilesUpdateRun.failures(run).length === 0;
  return (
    <AlertDialog
      icon={<ProfilesUpdateRing run={run} />}
      title={finished ? texts.doneTitle : texts.title}
      actions={
        <Button
          autoFocus
          variant={finished ? "contained" : "text"}
          startIcon={finished ? undefined : <BackgroundIcon />}
          onClick={() => close()}
        >
          {finished ? (isAllWell ? common.done : common.close) : texts.background}
        </Button>
      }
    >
      <Typography variant="bodyMedium" noWrap sx={{ pb: 2, textAlign: "center" }}>
        {items ? (!finished && current) || progress : texts.preparing}
      </Typography>
      <AnimatedSwitch id={finished ? "summary" : "steps"} duration={350} align="start stretch">
        {finished ? <ProfilesUpdateSummary run={run} /> : <ProfilesUpdateSteps items={items ?? []} />}
      </AnimatedSwitch>
    </AlertDialog>
  );
}
