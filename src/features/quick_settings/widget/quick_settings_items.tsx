import AltRouteIcon from "@mui/icons-material/AltRouteRounded";
import AppsIcon from "@mui/icons-material/AppsRounded";
import LanguageIcon from "@mui/icons-material/LanguageRounded";
import PublicOffIcon from "@mui/icons-material/PublicOffRounded";
import SecurityIcon from "@mui/icons-material/SecurityRounded";
import ShareIcon from "@mui/icons-material/ShareRounded";
import VpnLockIcon from "@mui/icons-material/VpnLockRounded";
import type { Translations } from "../../../core/localization/translations.ts";

/** What the quick settings can show, in this order. */
export const quickSettingsItems = ["mode", "lan", "extra", "unblocker", "ipv6", "apps", "killswitch"] as const;
export type QuickSettingsItem = (typeof quickSettingsItems)[number];

export const iconOf: Readonly<Record<QuickSettingsItem, typeof AppsIcon>> = {
  mode: AltRouteIcon,
  lan: ShareIcon,
  extra: SecurityIcon,
  unblocker: VpnLockIcon,
  ipv6: LanguageIcon,
  apps: AppsIcon,
  killswitch: PublicOffIcon,
};

export const labelOf = (item: QuickSettingsItem, { pages }: Translations): string =>
  item === "mode" ? pages.settings.inbound.serviceMode : pages.homeWidget.actions[item];
