import UnlockedIcon from "@mui/icons-material/LockOpenRounded";
import UpdateIcon from "@mui/icons-material/UpdateRounded";
import ButtonBase from "@mui/material/ButtonBase";
import type { ReactNode } from "react";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { dialogNotifierProvider } from "../../../../core/router/dialog/dialog_notifier.ts";
import { useContainer } from "../../../../core/state/react.tsx";
import type { OutboundInfo } from "../../../../korvanecore/generated/kcore/outbounds_pb.ts";

export function InsecureProxyBadge({ proxy }: { proxy: OutboundInfo }) {
  const { badge, title } = useTranslations().pages.proxies.insecure;
  const app = useContainer();
  const show = () =>
    app
      .read(dialogNotifierProvider)
      ._show(() => import("../warnings/insecure_proxy_dialog.tsx"), { reason: proxy.insecureReason });
  return (
    <Badge color="error.main" icon={<UnlockedIcon />} label={title} onClick={show}>
      {badge}
    </Badge>
  );
}

export function ServerUpgradeBadge({ proxy }: { proxy: OutboundInfo }) {
  const { badge, title } = useTranslations().pages.proxies.serverUpgrade;
  const app = useContainer();
  const show = () =>
    app
      .read(dialogNotifierProvider)
      ._show(() => import("../warnings/server_upgrade_dialog.tsx"), { upgrades: proxy.needsUpgrade });
  return (
    <Badge color="warning.main" icon={<UpdateIcon />} label={title} onClick={show}>
      {badge}
    </Badge>
  );
}

interface BadgeProps {
  color: string;
  icon: ReactNode;
  label: string;
  onClick: () => void;
  children: string;
}

/** A word of warning in the row of a proxy; a tap tells more. */
function Badge({ color, icon, label, onClick, children }: BadgeProps) {
  return (
    <ButtonBase
      aria-label={label}
      onClick={onClick}
      sx={{
        flex: "none",
        gap: 0.5,
        minHeight: 24,
        my: -0.25,
        borderRadius: 2,
        typography: "labelMedium",
        color,
        "& svg": { fontSize: 14 },
        "&::after": { content: '""', position: "absolute", inset: "-2px -4px -10px" }, // for the finger
      }}
    >
      {icon}
      {children}
    </ButtonBase>
  );
}
