import DeleteIcon from "@mui/icons-material/DeleteOutlineRounded";
import EditIcon from "@mui/icons-material/EditOutlined";
import UnlockIcon from "@mui/icons-material/LockOpenRounded";
import MoreVertIcon from "@mui/icons-material/MoreVertRounded";
import PinOutlinedIcon from "@mui/icons-material/PushPinOutlined";
import PinIcon from "@mui/icons-material/PushPinRounded";
import ShareIcon from "@mui/icons-material/ShareRounded";
import SyncIcon from "@mui/icons-material/SyncRounded";
import IconButton from "@mui/material/IconButton";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { useRouter } from "../../../core/router/go_router_notifer.ts";
import { overlaysProvider } from "../../../core/router/overlays.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { AdaptiveMenu, type AdaptiveMenuItem } from "../../../core/widget/sheets/adaptive_menu.tsx";
import { profileLockProvider } from "../data/profile_lock_provider.ts";
import type { ProfileEntity } from "../model/profile_entity.ts";
import { profilesNotifierProvider } from "../notifier/profiles_notifier.ts";
import { shareProfile } from "../notifier/share_profile.ts";
import { unlockProfile } from "../notifier/unlock_profile.ts";
import { updateProfileNotifierProvider } from "../notifier/update_profile_notifier.ts";
import { ProfileUpdateIcon } from "./updates/profile_update_icon.tsx";

/** What can be done with a profile of the list. */
export function ProfileActionsMenu({ profile }: { profile: ProfileEntity }) {
  const { common, dialogs, pages } = useTranslations();
  const app = useContainer();
  const router = useRouter();
  const protection = useWatch(profileLockProvider(profile.id), ({ value }) => value?.protection);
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
  const edit: AdaptiveMenuItem = {
    title: common.edit,
    icon: <EditIcon />,
    onTap() {
      app.read(overlaysProvider).closeAll(); // the list may be a sheet
      router.go("profileDetails", { id: profile.id });
    },
  };
  const unlock: AdaptiveMenuItem = {
    title: pages.profiles.protection.unlock,
    icon: <UnlockIcon />,
    onTap: () => unlockProfile(app, profile.id),
  };
  return (
    <AdaptiveMenu
      items={[
        pin,
        ...(profile.type === "remote" ? [update] : []),
        { title: common.share, icon: <ShareIcon />, onTap: () => shareProfile(app, profile) },
        ...(protection && protection !== "full" ? [edit] : []),
        ...(protection && protection !== "none" ? [unlock] : []),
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
