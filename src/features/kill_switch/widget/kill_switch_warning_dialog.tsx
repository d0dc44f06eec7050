import AppsIcon from "@mui/icons-material/AppsRounded";
import LanguageIcon from "@mui/icons-material/LanguageRounded";
import TouchAppIcon from "@mui/icons-material/TouchAppRounded";
import VpnLockIcon from "@mui/icons-material/VpnLockRounded";
import WifiOffIcon from "@mui/icons-material/WifiOffRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import type { Close } from "../../../core/router/overlays.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { AlertDialog } from "../../../core/widget/sheets/alert_dialog.tsx";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { appsAroundVpnProvider } from "../notifier/apps_around_vpn.ts";
import { KillSwitchIcon } from "./kill_switch_icon.tsx";
import { KillSwitchPoint } from "./kill_switch_point.tsx";

export default function KillSwitchWarningDialog({ close }: { close: Close<boolean> }) {
  const { common, pages } = useTranslations();
  const { warning, how } = pages.killSwitch;
  const hasCustomRouting = useWatch(ConfigOptions.killSwitchCustomRouting);
  const appsAroundVpn = useWatch(appsAroundVpnProvider);
  const mustHold = useWatch(ConfigOptions.killSwitchHold);
  return (
    <AlertDialog
      icon={<KillSwitchIcon on size={32} />}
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
        {!hasCustomRouting && <Typography variant="bodyMedium">{warning.intro}</Typography>}
        <KillSwitchPoint icon={<WifiOffIcon color="error" />} isStrong>
          {warning.noInternet}
        </KillSwitchPoint>
        <KillSwitchPoint icon={<VpnLockIcon />}>{warning.vpnMode}</KillSwitchPoint>
        <KillSwitchPoint icon={<LanguageIcon />}>
          {hasCustomRouting ? how.customRouting : warning.region}
        </KillSwitchPoint>
        {hasCustomRouting && appsAroundVpn && <KillSwitchPoint icon={<AppsIcon />}>{appsAroundVpn}</KillSwitchPoint>}
        {mustHold && <KillSwitchPoint icon={<TouchAppIcon />}>{warning.hold}</KillSwitchPoint>}
      </Box>
    </AlertDialog>
  );
}
