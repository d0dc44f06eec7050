import MoreVertIcon from "@mui/icons-material/MoreVertRounded";
import IconButton from "@mui/material/IconButton";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import type { AppProxyMode } from "../../../core/model/app_proxy_mode.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { AdaptiveMenu } from "../../../core/widget/sheets/adaptive_menu.tsx";
import { appBackupExchangeProvider } from "../notifier/app_backup_exchange.ts";
import { appListProvider } from "../notifier/app_list.ts";

/** Takes the selections of both modes out and in, or clears those of this one. */
export function AppListMenu({ mode }: { mode: AppProxyMode }) {
  const { common, dialogs, pages } = useTranslations();
  const { options } = pages.settings.routing.appBasedRouting;
  const confirmations = useWatch(dialogNotifierProvider);
  const exchange = useWatch(appBackupExchangeProvider);
  const list = useWatch(appListProvider(mode).notifier);
  const importClipboard = async () => {
    const question = { title: common.msg.import.confirm, message: dialogs.confirmation.appList.import.msg };
    if (await confirmations.showConfirmation(question)) await exchange.importClipboard();
  };
  const importFile = async () => {
    const question = { title: options.import.file, message: options.import.msg };
    if (await confirmations.showConfirmation(question)) await exchange.importFile();
  };
  return (
    <AdaptiveMenu
      items={[
        { title: options.import.clipboard, onTap: importClipboard },
        { title: options.import.file, dividerAfter: true, onTap: importFile },
        { title: options.export.clipboard, onTap: () => exchange.exportClipboard() },
        { title: options.export.file, dividerAfter: true, onTap: () => exchange.exportFile() },
        { title: options.clearAllSelections, onTap: () => list.clearAll() },
      ]}
      builder={(toggle) => (
        <IconButton edge="end" onClick={toggle} aria-label={common.showMore}>
          <MoreVertIcon />
        </IconButton>
      )}
    />
  );
}
