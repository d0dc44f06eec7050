import ArrowDropDownIcon from "@mui/icons-material/ArrowDropDownRounded";
import PinIcon from "@mui/icons-material/PushPinRounded";
import Box from "@mui/material/Box";
import Card from "@mui/material/Card";
import CardActionArea from "@mui/material/CardActionArea";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useBreakpoint } from "../../../core/router/adaptive_layout/breakpoint.ts";
import { bottomSheetsNotifierProvider } from "../../../core/router/bottom_sheets/bottom_sheets_notifier.ts";
import { useRouter } from "../../../core/router/go_router_notifer.ts";
import { useContainer } from "../../../core/state/react.tsx";
import { chosen, color, tint } from "../../../core/theme/css_colors.ts";
import { cutAfter } from "../../../core/theme/cut_after.ts";
import { ProfileServerUpgradeIcon } from "../../proxy/widget/warnings/profile_server_upgrade_icon.tsx";
import { isServerless } from "../data/serverless.ts";
import type { ProfileEntity } from "../model/profile_entity.ts";
import { ProfileSubscriptionInfo } from "./profile_subscription_info.tsx";
import { ServerlessMark } from "./serverless_mark.tsx";
import { ProfileUpdateButton } from "./updates/profile_update_button.tsx";
import { ProfileUpdatedAgo } from "./updates/profile_updated_ago.tsx";

interface Props {
  profile: ProfileEntity;
  /** On the home page it stands for the active profile and leads to all others. */
  isMain?: boolean;
  // In a list:
  menu?: ReactNode;
  dragHandle?: ReactNode;
  onSelect?: () => void;
}

export function ProfileTile({ profile, isMain = false, menu, dragHandle, onSelect }: Props) {
  const t = useTranslations();
  const app = useContainer();
  const router = useRouter();
  const isMobile = useBreakpoint() === "mobile";
  const { name, active, pinned, type } = profile;
  const subInfo = type === "remote" ? profile.subInfo : null;
  const action = isMain ? type === "remote" && <ProfileUpdateButton id={profile.id} /> : menu;

  const showAll = () =>
    isMobile ? app.read(bottomSheetsNotifierProvider).showProfilesOverview() : router.go("profiles");
  const { activeProfileName, nonActiveProfileName, viewAllProfiles } = t.pages.profiles;
  return (
    <Card sx={{ display: "flex", minHeight: 48, ...(active && !isMain && current) }}>
      <CardActionArea onClick={isMain ? showAll : onSelect} sx={{ minWidth: 0, px: 2, py: 1.5 }}>
        <Box sx={{ display: "flex", alignItems: "center", gap: 1 }}>
          <Typography
            variant="titleMedium"
            component="h2"
            dir="auto"
            aria-label={active ? activeProfileName({ name }) : nonActiveProfileName({ name })}
            sx={twoLines}
          >
            {name}
          </Typography>
          {type === "remote" && !isMain && <ProfileUpdatedAgo lastUpdate={profile.lastUpdate} />}
          {isServerless(profile) && <ServerlessMark />}
          {isMain && <ArrowDropDownIcon titleAccess={viewAllProfiles} />}
          {!isMain && pinned && <PinIcon sx={{ fontSize: 16, color: "onSurfaceVariant" }} />}
        </Box>
        {subInfo && <ProfileSubscriptionInfo subInfo={subInfo} />}
      </CardActionArea>
      {action && <Box sx={{ order: -1, flex: "none", display: "grid", alignSelf: "center", mr: -1.5 }}>{action}</Box>}
      {active && <ProfileServerUpgradeIcon />}
      {dragHandle}
    </Card>
  );
}

/** The one that is in use, among others. */
const current = {
  ...chosen,
  "& .MuiLinearProgress-root.MuiLinearProgress-root": {
    bgcolor: tint(color.onSecondaryContainer, 16),
  },
};

const twoLines = {
  ...cutAfter(2),
  flexGrow: 1,
  textAlign: "left", // whichever way the name reads
  overflowWrap: "anywhere",
} as const;
