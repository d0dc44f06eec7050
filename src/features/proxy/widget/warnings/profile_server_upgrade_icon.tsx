import UpdateIcon from "@mui/icons-material/UpdateRounded";
import IconButton from "@mui/material/IconButton";
import Tooltip from "@mui/material/Tooltip";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { dialogNotifierProvider } from "../../../../core/router/dialog/dialog_notifier.ts";
import { useContainer, useWatch } from "../../../../core/state/react.tsx";
import { activeServerUpgradesProvider } from "../../notifier/active_server_upgrades.ts";

/** Tells that a server of the running profile will stop working unless it is updated. */
export function ProfileServerUpgradeIcon() {
  const { profile } = useTranslations().pages.proxies.serverUpgrade;
  const app = useContainer();
  const upgrades = useWatch(activeServerUpgradesProvider);
  if (upgrades.length === 0) return null;
  const show = () => app.read(dialogNotifierProvider)._show(() => import("./server_upgrade_dialog.tsx"), { upgrades });
  return (
    <Tooltip title={profile}>
      <IconButton color="warning" onClick={show}>
        <UpdateIcon />
      </IconButton>
    </Tooltip>
  );
}
