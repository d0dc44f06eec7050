import SyncIcon from "@mui/icons-material/SyncRounded";
import IconButton from "@mui/material/IconButton";
import Tooltip from "@mui/material/Tooltip";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { useWatch } from "../../../../core/state/react.tsx";
import { updateProfileNotifierProvider } from "../../notifier/update_profile_notifier.ts";
import { ProfileUpdateIcon } from "./profile_update_icon.tsx";

/** Updates the subscription with this id. */
export function ProfileUpdateButton({ id }: { id: string }) {
  const { update } = useTranslations().pages.profiles;
  const notifier = useWatch(updateProfileNotifierProvider(id).notifier);
  return (
    <Tooltip title={update}>
      <IconButton onClick={() => notifier.updateProfile()}>
        <ProfileUpdateIcon id={id} idle={<SyncIcon />} />
      </IconButton>
    </Tooltip>
  );
}
