import DeleteSweepIcon from "@mui/icons-material/DeleteSweepOutlined";
import Button from "@mui/material/Button";
import type { Translations } from "../../../core/localization/translations.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import type { Close } from "../../../core/router/overlays.ts";
import { DateTimeFormatter } from "../../../core/utils/format/date_time_formatter.ts";
import { AlertDialog } from "../../../core/widget/sheets/alert_dialog.tsx";
import type { InactiveProfile } from "../model/inactive_profile.ts";
import type { ProfileEntity } from "../model/profile_entity.ts";
import { ProfilesToDelete, useKept } from "./profiles_to_delete.tsx";

interface Props {
  inactive: readonly InactiveProfile[];
  close: Close<readonly ProfileEntity[]>;
}

/** Answers the profiles to delete. */
export default function RemoveInactiveProfilesDialog({ inactive, close }: Props) {
  const t = useTranslations();
  const { title, hint, remove } = t.pages.profiles.removeInactive;
  const [kept, setKept] = useKept(inactive);
  const chosen = inactive.map(({ profile }) => profile).filter(({ id }) => !kept.includes(id));
  return (
    <AlertDialog
      icon={<DeleteSweepIcon />}
      title={title}
      actions={
        <>
          <Button onClick={() => close()}>{t.common.cancel}</Button>
          <Button variant="contained" color="error" disabled={chosen.length === 0} onClick={() => close(chosen)}>
            {remove({ count: chosen.length })}
          </Button>
        </>
      }
    >
      {hint}
      <ProfilesToDelete
        profiles={inactive.map((entry) => ({ profile: entry.profile, reason: reasonText(t, entry) }))}
        kept={kept}
        onChange={setKept}
      />
    </AlertDialog>
  );
}

function reasonText(t: Translations, { reason, since }: InactiveProfile): string {
  const texts = t.pages.profiles.removeInactive.reason;
  const date = since && DateTimeFormatter.formatDay(since, t);
  if (reason === "noTraffic" || !date) return texts[reason];
  return reason === "expired" ? texts.expiredOn({ date }) : texts.updateFailingSince({ date });
}
