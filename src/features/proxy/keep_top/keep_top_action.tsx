/*
 * Shows a filter button for the active profile, which opens the choice of proxies through the
 * notifier. The icon is filled and coloured while the profile's settings narrow down its proxies.
 * Without an active profile nothing is drawn.
 */
import FilterOutlinedIcon from "@mui/icons-material/FilterAltOutlined";
import FilterIcon from "@mui/icons-material/FilterAltRounded";
import IconButton from "@mui/material/IconButton";
import Tooltip from "@mui/material/Tooltip";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { profileProxyCountProvider } from "../../profile/data/profile_proxy_list.ts";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";
import { keepTopNotifierProvider } from "./keep_top_notifier.ts";
import { KeepTopProfile } from "./keep_top_profile.ts";

/** Leads to the choice of how many proxies stay awake, where there are enough to choose among. */
export function KeepTopAction() {
  const profile = useWatch(activeProfileProvider, ({ value }) => value);
  return profile && <Action profile={profile} />;
}

function Action({ profile }: { profile: ProfileEntity }) {
  const { howMany } = useTranslations().dialogs.keepTop;
  const app = useContainer();
  // Counts as 0 until the number is known, which hides the button below.
  const total = useWatch(profileProxyCountProvider(profile.id), ({ value }) => value ?? 0);
  const keepTop = KeepTopProfile.keepTop(profile);
  // A count restricts something only if it is below the total: 5 of 30 does, 50 of 30 doesn't. -2
  // keeps those that work, so it counts as active whatever the total.
  const isActive =
    KeepTopProfile.keepTags(profile).length > 0 ||
    KeepTopProfile.keepsKinds(profile) ||
    keepTop === -2 ||
    (keepTop >= 1 && keepTop < total);
  // A choice in force keeps the button visible even where the profile is no longer offered one, so
  // that it can still be changed.
  if (total === 0 || (!isActive && !KeepTopProfile.offersKeepTop(profile, total))) return null;
  return (
    <Tooltip title={howMany}>
      <IconButton
        color={isActive ? "primary" : undefined}
        onClick={() => app.read(keepTopNotifierProvider.notifier).choose(profile, total)}
      >
        {isActive ? <FilterIcon /> : <FilterOutlinedIcon />}
      </IconButton>
    </Tooltip>
  );
}
