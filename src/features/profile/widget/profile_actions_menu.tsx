import DeleteIcon from "@mui/icons-material/DeleteOutlineRounded";
import MoreVertIcon from "@mui/icons-material/MoreVertRounded";
import PinOutlinedIcon from "@mui/icons-material/PushPinOutlined";
import PinIcon from "@mui/icons-material/PushPinRounded";
import SyncIcon from "@mui/icons-material/SyncRounded";
import IconButton from "@mui/material/IconButton";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { useContainer } from "../../../core/state/react.tsx";
import { AdaptiveMenu, type AdaptiveMenuItem } from "../../../core/widget/adaptive_menu.tsx";
import type { ProfileEntity } from "../model/profile_entity.ts";
import { profilesNotifierProvider } from "../notifier/profiles_notifier.ts";
import { updateProfileNotifierProvider } from "../notifier/update_profile_notifier.ts";
import { ProfileUpdateIcon } from "./profile_update_icon.tsx";

/** What can be done with a profile of the list. */
export function ProfileActionsMenu({ profile }: { profile: ProfileEntity }) {
  const { common, dialogs } = useTranslations();
  const app = useContainer();
  const profiles = () => app.read(profilesNotifierProvider.notifier);

  const remove = async () => {
    const { title, msg: message } = dialogs.confirmation.profile.delete;
    const isSure = await app.read(dialogNotifierProvider).showConfirmation({ title, message });
    if (isSure) await profiles().deleteProfile(profile);
  };
  const pin: AdaptiveMenuItem = {
    title: profile.pinned ? common.unpin : common.pin,
    icon: profile.pinned ? <PinIcon /> : <PinOutlinedIcon />,
    onTap: () => profiles().togglePin(profile),
  };
  const update: AdaptiveMenuItem = {
    title: common.update,
    icon: <SyncIcon />,
    onTap: () => app.read(updateProfileNotifierProvider(profile.id).notifier).updateProfile(),
  };
  return (
    <AdaptiveMenu
      items={[
        pin,
        ...(profile.type === "remote" ? [update] : []),
        { title: common.delete, icon: <DeleteIcon />, onTap: remove },
      ]}
      builder={(toggle) => (
        <IconButton onClick={toggle} aria-label={common.showMore}>
          <ProfileUpdateIcon id={profile.id} idle={<MoreVertIcon />} />
        </IconButton>
      )}
    />
  );
}
