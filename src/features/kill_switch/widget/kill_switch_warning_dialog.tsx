import LanguageIcon from "@mui/icons-material/LanguageRounded";
import PublicOffIcon from "@mui/icons-material/PublicOffRounded";
import TouchAppIcon from "@mui/icons-material/TouchAppRounded";
import VpnLockIcon from "@mui/icons-material/VpnLockRounded";
import WifiOffIcon from "@mui/icons-material/WifiOffRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import type { Close } from "../../../core/router/overlays.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { AlertDialog } from "../../../core/widget/alert_dialog.tsx";
import { ConfigOptions } from "../../settings/data/config_options.ts";

export default function KillSwitchWarningDialog({ close }: { close: Close<boolean> }) {
  const { common, pages } = useTranslations();
  const { warning, how } = pages.killSwitch;
  const hasCustomRouting = useWatch(ConfigOptions.killSwitchCustomRouting);
  const mustHold = useWatch(ConfigOptions.killSwitchHold);
  return (
    <AlertDialog
      icon={<PublicOffIcon color="error" fontSize="large" />}
      title={warning.title}
      actions={
        <>
          <Button autoFocus onClick={() => close(false)}>
            {common.cancel}
          </Button>
          <Button variant="contained" color="error" onClick={() => close(true)}>
            {warning.confirm}
          </Button>
        </>
      }
    >
      <Box sx={{ display: "grid", gap: 1.5 }}>
        <Typography variant="bodyMedium">{warning.intro}</Typography>
        <Point icon={<WifiOffIcon color="error" />} isStrong>
          {warning.noInternet}
        </Point>
        <Point icon={<VpnLockIcon />}>{warning.vpnMode}</Point>
        <Point icon={<LanguageIcon />}>{hasCustomRouting ? how.customRouting : warning.region}</Point>
        {mustHold && <Point icon={<TouchAppIcon />}>{warning.hold}</Point>}
      </Box>
    </AlertDialog>
  );
}

function Point({ icon, isStrong, children }: { icon: ReactNode; isStrong?: boolean; children: ReactNode }) {
  return (
    <Box sx={{ display: "flex", gap: 1.5, "& > svg": { fontSize: 20 } }}>
      {icon}
      <Typography
        variant="bodyMedium"
        color={isStrong ? "textPrimary" : undefined}
        sx={{ fontWeight: isStrong ? 600 : undefined }}
      >
        {children}
      </Typography>
    </Box>
  );
}
